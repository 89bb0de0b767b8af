namespace Nightlore.Engine;

/// <summary>Something that lasts for a part of a timeline.</summary>
public abstract class TimelineClip
{
    [Authored] private double start;

    /// <summary>0 leaves it to the clip: as long as its sound or film, or up to the timeline's end.</summary>
    [Authored] private double end;

    /// <summary>Seconds that are left out at the beginning.</summary>
    [Authored] private double clipIn;
    [Authored] private double speed = 1;
    [Authored] private double easeIn;
    [Authored] private double easeOut;

    public double Start => start;
    public double End => end > 0 ? end : NaturalLength is { } length ? start + length / speed : start;
    public double Length => End - start;
    public double ClipIn => clipIn;
    public double Speed => speed;

    /// <summary>Seconds over which it comes in; where it overlaps the clip before, that is the overlap.</summary>
    public double EaseIn { get; private set; }
    public double EaseOut { get; private set; }

    /// <summary>0 outside; between 0 and 1 while it comes or goes.</summary>
    public float Weight { get; private set; }

    /// <summary>Seconds into what it shows.</summary>
    public double LocalTime { get; private set; }
    public bool IsActive { get; private set; }

    protected virtual double? NaturalLength => null;

    /// <summary>The director wakes; nothing has been shown yet.</summary>
    protected internal virtual void OnBuilt(TimelineDirector director) { }

    /// <summary>Before any clip of the frame shows itself.</summary>
    protected internal virtual void Prepare(TimelineDirector director, in TimelineFrame frame) { }
    protected internal virtual void OnEntered(TimelineDirector director, in TimelineFrame frame) { }

    /// <summary>Called in each frame in which the clip is active.</summary>
    protected internal virtual void Show(TimelineDirector director, in TimelineFrame frame) { }

    /// <summary>Its end was passed, or a jump led elsewhere.</summary>
    protected internal virtual void OnLeft(TimelineDirector director, in TimelineFrame frame) { }
    protected internal virtual void OnDestroyed() { }

    internal void Settle(TimelineClip? before, TimelineClip? next, double timelineEnd)
    {
        if (end <= 0 && NaturalLength is null)
            end = timelineEnd;
        EaseIn = Math.Max(easeIn, before is not null ? before.End - start : 0);
        EaseOut = Math.Max(easeOut, next is not null ? End - next.Start : 0);
    }

    /// <summary>A clip that ends with the timeline stays visible at its end.</summary>
    internal void MoveTo(double time, double timelineEnd)
    {
        IsActive = time >= start && (time < End || time >= timelineEnd && End >= timelineEnd);
        LocalTime = clipIn + (time - start) * speed;
        Weight = !IsActive ? 0 : (float)Math.Clamp(Math.Min(EaseIn > 0 ? (time - start) / EaseIn : 1, EaseOut > 0 ? (End - time) / EaseOut : 1), 0, 1);
    }
}
