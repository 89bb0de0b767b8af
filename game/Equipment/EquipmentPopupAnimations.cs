using Nightlore.Engine;

namespace Nightlore;

public enum AccessoryPopupAnimationStatus
{
    Default,
    LevelUpEvolution,
    PeculiarityRankUp,
    Research,
    Gems,
    GemsUpgrade,
    Stats,
}

public enum PostCardPopUpAnimation
{
    Default,
    Awakening,
    LevelUpAndEvolution,
    PeculiarityRankUp,
    Research,
    Gems,
    GemsUpgrade,
    FullScreenPostCard,
    Stats,
}

/// <summary>Moves between the panels of a screen: each has a state of the animator, and a trigger of the same name.</summary>
public abstract class EquipmentPopupAnimation<T> : Component where T : struct, Enum
{
    [Authored] private Animator animator = null!;

    public void Animate(T panel) => Animate(panel.ToString());

    [Wired]
    public void Animate(string trigger)
    {
        Prepare();
        animator.SetTrigger(trigger);
    }

    public void AnimateBool(string name, bool state)
    {
        Prepare();
        animator.SetBool(name, state);
    }

    /// <summary>One that was not used yet would move the screen away again later.</summary>
    public void ResetAllTriggers()
    {
        foreach (var parameter in animator.Parameters)
        {
            if (parameter.Kind == AnimationParameterKind.Trigger)
                animator.ResetTrigger(parameter.Name);
        }
    }

    /// <summary>The animator may rest while nothing moves.</summary>
    private void Prepare()
    {
        ResetAllTriggers();
        animator.Enabled = true;
    }
}

public sealed class AccessoryPopupAnimation : EquipmentPopupAnimation<AccessoryPopupAnimationStatus>;

public sealed class PostCardPopupAnimation : EquipmentPopupAnimation<PostCardPopUpAnimation>;
