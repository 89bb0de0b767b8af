using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a group shows when the sequence has ended.</summary>
public enum CanvasGroupPostPlaybackState
{
    Active = 0,
    Inactive = 1,
    Revert = 2,
    LeaveAsIs = 3,
}

/// <summary>Shows a group as far as its clips weigh, so that they fade it in and out. Outside of them it is switched off.</summary>
public sealed class CanvasGroupActivationTrack : TimelineTrack<CanvasGroupActivationClip>
{
    [Authored] private CanvasGroup bound = null!;
    [Authored] private CanvasGroupPostPlaybackState m_PostPlaybackState = CanvasGroupPostPlaybackState.LeaveAsIs;
    private bool wasActive;

    public CanvasGroupPostPlaybackState PostPlaybackState => m_PostPlaybackState;

    protected override void OnBuilt(TimelineDirector director) => wasActive = bound.SceneObject.ActiveSelf;

    protected override void Mix(TimelineDirector director, in TimelineFrame frame) => Show(TotalWeight);

    protected override void OnDestroyed()
    {
        if (!bound.IsDestroyed && m_PostPlaybackState != CanvasGroupPostPlaybackState.LeaveAsIs)
            Show(m_PostPlaybackState == CanvasGroupPostPlaybackState.Active || m_PostPlaybackState == CanvasGroupPostPlaybackState.Revert && wasActive ? 1 : 0);
    }

    private void Show(float alpha)
    {
        bound.Alpha = alpha;
        bound.SceneObject.SetActive(alpha > 0);
    }
}

public sealed class CanvasGroupActivationClip : TimelineClip;
