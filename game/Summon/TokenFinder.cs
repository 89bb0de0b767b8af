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
        var banner = (response?.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventory)).Where(static x => !x.HasVIPGoal).MaxBy(x => RateOf(x, name));
        return banner is null || RateOf(banner, name) == 0 ? null : () => navigation.Navigate("Summon", [banner]);
    }

    private static float RateOf(BannerDetails banner, string name) =>
        banner.MobDropRates?.GetValueOrDefault(name) is > 0 and var rate ? rate : banner.PostCardDropRates?.GetValueOrDefault(name) ?? 0;
}
