/*
 * Two views of what was earned during an absence, both filled by the same kind of view model. The
 * large one can be open before the payout is known and gets it through its own Initialize, while
 * the small one takes it from its user objects and leaves the model untouched if there is none.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens at once and waits for the server's answer.</summary>
public sealed class CampusEarningsView : UICanvasComponentView<CampusEarningsViewModel>
{
    private const int MostLines = 2;

    [Authored] private GridView grid = null!;
    [Authored] private PackageItemDataContentProvider things = null!;
    [Authored] private LayoutElement? window;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public void Initialize(CampusTimePayout payout)
    {
        ViewModel.Initialize(payout);
        // Comes after the model is filled, because the fit depends on how many things there are.
        RewardsLootView.Fit(grid, things.Count, window, MostLines);
    }
}

/// <remarks>User object: the <see cref="CampusTimePayout"/>.</remarks>
public sealed class CampusEarningsSmallView : UICanvasComponentView<CampusEarningsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<CampusTimePayout>(userObjects, 0) is { } payout)
            ViewModel.Initialize(payout);
    }
}
