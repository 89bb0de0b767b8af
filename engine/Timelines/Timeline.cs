namespace Nightlore.Engine;

/// <summary>
/// Tracks with clips, and markers: what happens at which time. A template defines it in its <see cref="TimelineDirector"/>; every copy has its own.
/// </summary>
public sealed class Timeline
{
    /// <summary>In seconds; 0 means up to the end of the last clip or marker.</summary>
    [Authored] private double duration;
    [Authored] private List<TimelineMarker> markers = [];
    [Authored] private List<TimelineTrack> tracks = [];

    public double Duration => duration > 0 ? duration : tracks.SelectMany(x => x.Clips).Select(x => x.End).Concat(markers.Select(x => x.Time)).Append(0).Max();

    /// <summary>In the order of their times.</summary>
    public IReadOnlyList<TimelineMarker> Markers => markers;
    public IReadOnlyList<TimelineTrack> Tracks => tracks;

    internal void Sort() => markers = [.. markers.OrderBy(x => x.Time)];
}

/// <summary>A point in time. Receivers on the director's object are notified when playing reaches it, but not when a jump passes it.</summary>
public abstract class TimelineMarker
{
    [Authored] private double at;
    [Authored] private string name = "";

    public double Time => at;
    public string Name => name;
}

/// <summary>Sends a signal, which receivers recognise by its name.</summary>
public sealed class SignalMarker : TimelineMarker
{
    [Authored] private string signal = "";

    public string Signal => signal;
}

/// <summary>A component that is notified of the markers of the director on the same object.</summary>
public interface ITimelineReceiver
{
    void OnNotify(TimelineDirector origin, TimelineMarker marker);
}

/// <summary>One update of a timeline.</summary>
/// <param name="Previous">The time at the update before.</param>
/// <param name="Delta">Seconds of game time since then, whatever the speed.</param>
/// <param name="IsJump">True if the time was set instead of reached by playing.</param>
public readonly record struct TimelineFrame(double Time, double Previous, double Delta, double Speed, bool IsJump)
{
    public bool IsPlaying => !IsJump && Speed > 0;
}
