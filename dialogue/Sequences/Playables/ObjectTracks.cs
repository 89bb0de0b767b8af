using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Fades one picture or text.</summary>
public sealed class ObjectFadeTrack : TimelineTrack<ObjectFade>
{
    [Authored] private Graphic bound = null!;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
        {
            if (Clips[i].IsActive)
                bound.Color = bound.Color.WithAlpha(float.Lerp(Clips[i].FadeFrom, Clips[i].FadeTo, ObjectScaleTrack.Progress(Clips[i], frame)));
        }
    }
}

public sealed class ObjectFade : TimelineClip
{
    [Authored] private float fadeFrom;
    [Authored] private float fadeTo;

    public float FadeFrom => fadeFrom;
    public float FadeTo => fadeTo;
}

public sealed class ObjectScaleTrack : TimelineTrack<ObjectScale>
{
    [Authored] private Transform bound = null!;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
        {
            if (Clips[i].IsActive)
                bound.LocalScale = Vector3.Lerp(Clips[i].ScaleFrom, Clips[i].ScaleTo, Progress(Clips[i], frame));
        }
    }

    /// <summary>A frame ahead: the last one of a clip shows its end.</summary>
    internal static float Progress(TimelineClip clip, in TimelineFrame frame) => (float)Math.Clamp((clip.LocalTime + frame.Delta) / clip.Length, 0, 1);
}

public sealed class ObjectScale : TimelineClip
{
    [Authored] private Vector3 scaleFrom;
    [Authored] private Vector3 scaleTo;

    public Vector3 ScaleFrom => scaleFrom;
    public Vector3 ScaleTo => scaleTo;
}
