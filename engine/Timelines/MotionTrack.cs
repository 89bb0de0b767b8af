namespace Nightlore.Engine;

/// <summary>
/// Changes properties by curves. A property's value depends only on the current time, even after a jump:
/// before its first clip it has that clip's first value, and after a clip it keeps that clip's last value.
/// </summary>
public sealed class MotionTrack : TimelineTrack<MotionClip>
{
    [Authored] private SceneObject bound = null!;

    protected internal override void OnBuilt(TimelineDirector director)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].Bind(bound, Clips, i);
    }

    protected internal override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].Move(frame.Time);
    }
}

public sealed class MotionClip : TimelineClip
{
    /// <summary>The property as animations name it: component and member, such as `CanvasGroup.Alpha`.</summary>
    [Authored] private string property = "";

    /// <summary>Keys in seconds from the clip's start.</summary>
    [Authored] private AnimationCurve at = null!;
    private AnimatedValue? value;
    private double from;
    private double until = double.PositiveInfinity;

    protected override double? NaturalLength => Math.Max(at.Length, 0.001);

    internal void Bind(SceneObject bound, IReadOnlyList<MotionClip> clips, int index)
    {
        value = AnimatedProperty.Find(bound, new("", property, at));
        from = clips.Take(index).Any(x => x.property == property) ? Start : double.NegativeInfinity;
        until = clips.Skip(index + 1).FirstOrDefault(x => x.property == property)?.Start ?? double.PositiveInfinity;
    }

    internal void Move(double time)
    {
        if (value is null || time < from || time >= until)
            return;
        var now = at.Evaluate((float)(time - Start));
        if (value.Read() != now)
            value.Write(now);
    }
}
