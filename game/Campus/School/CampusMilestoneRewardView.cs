/*
 * Shows the rewards for the levels of all buildings together and lets the player claim them. The
 * view starts loading when it is initialized and hands the running task to its view model, which
 * puts a new task in its place after a claim.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <param name="CurrentLevel">The levels of all buildings together, at most the level that earns the reward.</param>
public sealed record CampusMilestoneViewModel(PackagePayout Payout, int CurrentLevel, int RewardLevel)
{
    public bool Completed => CurrentLevel >= RewardLevel;
    /// <summary>
    /// Without the cast, integer division would give 0 until the goal is reached. Level 30 of 40
    /// gives 0.75.
    /// </summary>
    public float Progress => (float)CurrentLevel / RewardLevel;
}

public sealed class CampusMilestoneRewardView : UICanvasComponentView<CampusMilestoneRewardViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoClaim() => ViewModel.ClaimReward().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.MilestoneRewardsTask = ViewModel.InitializeAsync();
}

[DefaultListElement(typeof(CampusMilestoneListElement))]
public sealed class CampusMilestoneContentProviderBindingAsync : ListContentProviderAsync<CampusMilestoneViewModel>;

[DefaultListElement(typeof(CampusFigureElement))]
public sealed class CampusFigureContentProvider : ListModelContentProvider<string>;

public sealed class CampusFigureElement : ListElementT<string>;

public sealed class CampusMilestoneListElement : ListElementT<CampusMilestoneViewModel>;
