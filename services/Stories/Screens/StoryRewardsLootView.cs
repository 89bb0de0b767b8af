using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a story pays: as all rewards are shown, on a screen of its own.</summary>
public sealed class StoryRewardsLootView : RewardsLootView
{
    public static new void Show(IPopupFactory popupFactory, params PackagePayout?[] payouts) => ShowAsync(popupFactory, payouts).Forget();

    public static new Task<StoryRewardsLootView?> ShowAsync(IPopupFactory popupFactory, params PackagePayout?[] payouts) =>
        popupFactory.ShowPopupOnTopAsync<StoryRewardsLootView>([.. payouts]);
}
