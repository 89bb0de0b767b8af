namespace Nightlore.Engine;

/// <summary>The steps of one frame, in their order.</summary>
public enum FrameStep
{
    Input,
    Starts,
    Ticks,
    Update,
    Tasks,
    Routines,
    Tweens,
    Timelines,
    Animators,
    LateUpdate,
    Figures,
    Director,
    LateTicks,
    Scroll,
    Lists,
    LateStarts,
    Layout,
    Draw,
    EndTasks,
    Destruction,
    Assets,
}
