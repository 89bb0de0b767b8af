/*
 * Runs objects and their nested timelines from the clips of an outer timeline. When built, each
 * clip marks the director on its source as driven, so that it no longer steps itself; while
 * active, the clip passes its local time to Follow. Mix then switches the sources on or off.
 */
namespace Nightlore.Engine;

/// <summary>Switches objects on for the length of a clip, and plays the timelines on them.</summary>
public sealed class ControlTrack : TimelineTrack<ControlClip>
{
    protected internal override void Mix(TimelineDirector director, in TimelineFrame frame)
    {
        for (var i = 0; i < Clips.Count; i++)
        {
            if (Clips[i].Source is { IsDestroyed: false } source)
                source.SetActive(IsWanted(source));
        }
    }

    /// <summary>
    /// Several clips may share one source, so a clip that is over must not switch off what another
    /// one still shows.
    /// </summary>
    private bool IsWanted(SceneObject source)
    {
        for (var i = 0; i < Clips.Count; i++)
        {
            if (Clips[i].IsActive && ReferenceEquals(Clips[i].Source, source))
                return true;
        }
        return false;
    }
}

public sealed class ControlClip : TimelineClip
{
    [Authored] private SceneObject? source;

    public SceneObject? Source => source;
    public TimelineDirector? Director => source?.GetComponent<TimelineDirector>();

    protected internal override void OnBuilt(TimelineDirector director)
    {
        if (Director is { } nested)
            nested.IsDriven = true;
    }

    protected internal override void Show(TimelineDirector director, in TimelineFrame frame)
    {
        if (Director is not { } nested)
            return;
        source!.SetActive(true);
        nested.Follow(LocalTime, frame);
    }
}
