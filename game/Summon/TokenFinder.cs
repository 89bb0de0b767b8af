using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A token comes with the invitation that brings its friend or postcard most often.</summary>
[GameService]
public sealed class TokenFinder(INetworkService network, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory, PopupNavigation navigation) : IItemFinder
{
    public async Task<Action?> FindAsync(PackageItemData item)
    {
        if (item is not { CollectionName: InventoryCategory.AwkTokens, ItemName: { } name })
            return null;
        var response = await network.Do(NetworkCacheUtility.BannersRequest).FetchAsync<BannersResponse>();
        // A sure guest comes only once in a while, whoever it is.
        var banner = (response?.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventory)).Where(static x => !x.HasVIPGoal).MaxBy(x => x.RateOf(name));
        return banner is null || banner.RateOf(name) == 0 ? null : () => navigation.Navigate("Summon", [banner]);
    }
}
