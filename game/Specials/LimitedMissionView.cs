/*
 * Passes the presses on the limited missions page to its view model and drives the list's
 * animation. The animation starts when the page is shown, and Initialize also hands it over as a
 * callback that the view model runs when the stack of popups changes.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A large reward that the page advertises.</summary>
public sealed record LimitedMissionFeaturedRewardViewModel(PackagePayout? Reward, int Goal);

public sealed class LimitedMissionView : SpecialDetailsControllerBase<LimitedMissionViewModel>
{
    [Authored] private LimitedMissionsClientContentProvider limitedMissionsClientContentProvider = null!;

    [Wired]
    public void DoClaimLast() => ViewModel.DoClaimLast();

    [Wired]
    public void DoClaimAll() => ViewModel.DoClaimAllAsync().Forget();

    public void StartProgressAnimation() => limitedMissionsClientContentProvider.StartProgressAnimation();

    public override void OnShown()
    {
        base.OnShown();
        StartProgressAnimation();
        // Not awaited, so OnShown returns while the list may still be scrolling.
        limitedMissionsClientContentProvider.ScrollToClearedMissionIndexAsync().Forget();
    }

    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(this, ItemName, StartProgressAnimation, SpecialViewModel, Stop);
}
