using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Leads to a token: to the invitation that most often brings its character or postcard.</summary>
[GameService]
public sealed class TokenFinder(
    INetworkService network, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory, PopupNavigation navigation) : IItemFinder
{
    public async Task<Action?> FindAsync(PackageItemData item)
    {
        if (item is not { CollectionName: InventoryCategory.AwkTokens, ItemName: { } name })
            return null;
        var response = await network.Do(NetworkCacheUtility.BannersRequest).FetchAsync<BannersResponse>();
        // A guaranteed guest comes too rarely to count.
        var banner = (response?.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventory))
            .Where(static x => !x.HasVIPGoal).MaxBy(x => x.RateOf(name));
        return banner is null || banner.RateOf(name) == 0 ? null : () => navigation.Navigate("Summon", [banner]);
    }
}
