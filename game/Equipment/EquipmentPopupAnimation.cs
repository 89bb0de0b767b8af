using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves between the panels of a screen: each has a state of the animator, and a trigger of the same name.</summary>
public abstract class EquipmentPopupAnimation : Component
{
    [Authored] private Animator animator = null!;

    /// <summary>The other panels have the same names for all pieces.</summary>
    protected abstract string LevelPanel { get; }

    /// <param name="step">What the player wants to do.</param>
    /// <param name="hasGem">There is a gem in the chosen socket.</param>
    public void GoTo(PieceStep step, bool hasGem) => Animate(step switch
    {
        PieceStep.Level => LevelPanel,
        PieceStep.Rank => nameof(PostCardPopUpAnimation.PeculiarityRankUp),
        PieceStep.Awakening => nameof(PostCardPopUpAnimation.Awakening),
        PieceStep.Gems => hasGem ? nameof(PostCardPopUpAnimation.GemsUpgrade) : nameof(PostCardPopUpAnimation.Gems),
        _ => nameof(PostCardPopUpAnimation.Research),
    });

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
