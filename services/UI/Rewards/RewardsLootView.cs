using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RewardsLootViewModel : VisualViewModelBase
{
    /// <summary>All rewards in one list.</summary>
    [ObservableProperty] private PackagePayout? rewardPackage;

    /// <summary>False at first, so that a quick tap doesn't close the rewards unseen.</summary>
    [ObservableProperty] private bool canClose;

    public void Initialize(float delay) => CloseDelay(delay).Forget();

    public async Task CloseDelay(float delay)
    {
        await Wait.Seconds((int)(delay * 1000) / 1000.0);
        CanClose = true;
    }
}

/// <summary>Shows what the player received.</summary>
/// <remarks>User objects: the bundles.</remarks>
public class RewardsLootView : UICanvasComponentView<RewardsLootViewModel>
{
    /// <summary>Seconds after which the player may go on although there are still rewards to come.</summary>
    private const float LongestWait = 0.9f;

    [Authored] private PackageItemDataContentProvider? rewards;
    [Authored] private GridView? gridView;
    [Authored] private float closeDelay = 0.3f;

    /// <summary>Grows with the rewards, up to so many lines.</summary>
    [Authored] private LayoutElement? window;
    [Authored] private int mostLines = 4;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, params PackagePayout?[] payouts) => ShowAsync(popupFactory, payouts).Forget();

    /// <summary>Ends when the popup is open. To wait until the player closes it, await the view's exit.</summary>
    public static Task<RewardsLootView?> ShowAsync(IPopupFactory popupFactory, params PackagePayout?[] payouts) =>
        popupFactory.ShowPopupOnTopAsync<RewardsLootView>([.. payouts]);

    public override bool PreventGlobalBackInput() => !ViewModel.CanClose;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var all = new PackagePayout();
        foreach (var payout in (userObjects ?? []).OfType<PackagePayout>())
            all.AddPayout(payout);
        ViewModel.RewardPackage = all;
        // Many rewards come one by one. The player needn't wait for all, but a press before the first can be read was meant for something else.
        rewards?.ScrollFinished.AddListener(() => ViewModel.Initialize(closeDelay));
        ViewModel.Initialize(rewards is null or { Count: 0 } ? closeDelay : LongestWait);
        if (gridView != null && rewards != null)
            Fit(gridView, rewards.Count, window, mostLines);
    }

    /// <summary>Centres a few items, unless they are arranged in columns. Many items take several lines.</summary>
    public static void Fit(GridView grid, int count, LayoutElement? window, int mostLines, bool keepsColumns = false)
    {
        if (grid.FixedCount >= count && !keepsColumns)
        {
            grid.FixedCount = count;
            grid.childAlignment = Align.Center;
        }
        if (window == null)
            return;
        var lines = Math.Clamp((count + grid.FixedCount - 1) / grid.FixedCount, 1, mostLines);
        window.PreferredHeight = lines * (grid.CellSize.Y + grid.Spacing.Y) - grid.Spacing.Y;
    }
}
