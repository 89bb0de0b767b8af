using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Shows what the player has bought, as rewards are shown, but with a title of its own.</summary>
public sealed class PurchaseView : RewardsLootView
{
    public static new Task<PurchaseView?> ShowAsync(IPopupFactory popupFactory, params PackagePayout?[] payouts) =>
        popupFactory.ShowPopupOnTopAsync<PurchaseView>([.. payouts]);
}
