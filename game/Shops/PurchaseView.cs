using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the player has bought: shown as rewards are, but nobody gave it.</summary>
public sealed class PurchaseView : RewardsLootView
{
    public static new Task<PurchaseView?> ShowAsync(IPopupFactory popupFactory, params PackagePayout?[] payouts) =>
        popupFactory.ShowPopupOnTopAsync<PurchaseView>([.. payouts]);
}
