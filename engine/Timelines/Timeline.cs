namespace Nightlore.Engine;

/// <summary>What happens when: tracks with clips, and markers. A template writes it into its <see cref="TimelineDirector"/>; every copy plays its own.</summary>
public sealed class Timeline
{
    /// <summary>Seconds; 0 reaches up to the last clip or marker.</summary>
    [Authored] private double duration;
    [Authored] private List<TimelineMarker> markers = [];
    [Authored] private List<TimelineTrack> tracks = [];

    public double Duration => duration > 0 ? duration : tracks.SelectMany(x => x.Clips).Select(x => x.End).Concat(markers.Select(x => x.Time)).Append(0).Max();

    /// <summary>In the order of their times.</summary>
    public IReadOnlyList<TimelineMarker> Markers => markers;
    public IReadOnlyList<TimelineTrack> Tracks => tracks;

    internal void Sort() => markers = [.. markers.OrderBy(x => x.Time)];
}

/// <summary>A moment. Playing over it tells the receivers beside the director; jumping over it doesn't.</summary>
public abstract class TimelineMarker
{
    [Authored] private double at;
    [Authored] private string name = "";

    public double Time => at;
    public string Name => name;
}

/// <summary>Gives a signal, which its receivers know by name.</summary>
public sealed class SignalMarker : TimelineMarker
{
    [Authored] private string signal = "";

    public string Signal => signal;
}

/// <summary>Hears the markers of the director on the same object.</summary>
public interface ITimelineReceiver
{
    void OnNotify(TimelineDirector origin, TimelineMarker marker);
}

/// <summary>One look at the timeline.</summary>
/// <param name="Previous">The time of the look before.</param>
/// <param name="Delta">Seconds of game time since then, whatever the speed.</param>
/// <param name="IsJump">Time was set rather than played.</param>
public readonly record struct TimelineFrame(double Time, double Previous, double Delta, double Speed, bool IsJump)
{
    public bool IsPlaying => !IsJump && Speed > 0;
}
