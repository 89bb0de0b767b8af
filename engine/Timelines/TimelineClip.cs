namespace Nightlore.Engine;

/// <summary>Something that lasts for a part of a timeline.</summary>
public abstract class TimelineClip
{
    [Authored] private double start;

    /// <summary>0 means as long as the clip's sound, film or curve, or up to the timeline's end if it has no length of its own.</summary>
    [Authored] private double end;

    /// <summary>Seconds of the content that are skipped at its beginning.</summary>
    [Authored] private double clipIn;
    [Authored] private double speed = 1;
    [Authored] private double easeIn;
    [Authored] private double easeOut;

    public double Start => start;
    public double End => end > 0 ? end : NaturalLength is { } length ? start + length / speed : start;
    public double Length => End - start;
    public double ClipIn => clipIn;
    public double Speed => speed;

    /// <summary>Seconds over which the clip fades in: at least as long as it overlaps the clip before.</summary>
    public double EaseIn { get; private set; }
    public double EaseOut { get; private set; }

    /// <summary>How much the clip counts: 0 outside of it, between 0 and 1 while it fades in or out, and 1 otherwise.</summary>
    public float Weight { get; private set; }

    /// <summary>The current time within the clip's content, in seconds.</summary>
    public double LocalTime { get; private set; }
    public bool IsActive { get; private set; }

    protected virtual double? NaturalLength => null;

    /// <summary>Called once, before the director shows its first frame.</summary>
    protected internal virtual void OnBuilt(TimelineDirector director) { }

    /// <summary>Called in each frame before any clip is shown, even if this clip isn't active.</summary>
    protected internal virtual void Prepare(TimelineDirector director, in TimelineFrame frame) { }
    protected internal virtual void OnEntered(TimelineDirector director, in TimelineFrame frame) { }

    /// <summary>Called in each frame in which the clip is active.</summary>
    protected internal virtual void Show(TimelineDirector director, in TimelineFrame frame) { }

    /// <summary>Called when the time has left the clip, by playing or by a jump.</summary>
    protected internal virtual void OnLeft(TimelineDirector director, in TimelineFrame frame) { }
    protected internal virtual void OnDestroyed() { }

    internal void Settle(TimelineClip? before, TimelineClip? next, double timelineEnd)
    {
        if (end <= 0 && NaturalLength is null)
            end = timelineEnd;
        EaseIn = Math.Max(easeIn, before is not null ? before.End - start : 0);
        EaseOut = Math.Max(easeOut, next is not null ? End - next.Start : 0);
    }

    /// <summary>Updates the clip for a time of the timeline. A clip that ends with the timeline stays active at the end.</summary>
    internal void MoveTo(double time, double timelineEnd)
    {
        IsActive = time >= start && (time < End || time >= timelineEnd && End >= timelineEnd);
        LocalTime = clipIn + (time - start) * speed;
        Weight = !IsActive ? 0 : (float)Math.Clamp(Math.Min(EaseIn > 0 ? (time - start) / EaseIn : 1, EaseOut > 0 ? (End - time) / EaseOut : 1), 0, 1);
    }
}
