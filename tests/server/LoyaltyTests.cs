using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class LoyaltyTests : IAsyncLifetime
{
    private readonly ManualTime time = new();
    private TestWorld world = null!;
    private TestPlayer player = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time });
        player = await world.CreatePlayerAsync();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    private Task<VIPResponse> SendAsync(VIPRequest request, string? call = null) =>
        call is null ? player.SendAsync<VIPResponse>(request) : player.SendAsync<VIPResponse>(request, call);

    private static VIPRequest Deal(int level, int index) => new() { LevelToClaim = level, DealToClaim = index };

    [Fact]
    public async Task Stones_spent_raise_the_level_which_opens_its_deals_once_each()
    {
        Assert.Equal((0, 1), ((await SendAsync(new())).VIPData!.VipPoints, (await player.SendAsync<SyncResponse>(new SyncRequest())).FreeVIPDeals));
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED, (await SendAsync(Deal(1, 0))).ExpectedErrorKey);

        var bought = await SendAsync(Deal(0, 1));
        Assert.Equal((30, 10), (bought.Incidentals.MyVipPoints, bought.DealPayout!.ImproveItems![ImproveItemName.LimBreakFruit]));
        Assert.Equal(1170, bought.Incidentals.Currency!.Currencies!["FStones"]);
        var traded = await player.SendAsync<ExchangeShopResponse>(new ExchangeShopRequest { Shop = "PremiumExchange", Trade = "SuitCaseSRName", Count = 1 });
        Assert.Equal(130, traded.Incidentals.MyVipPoints);

        var answers = await Task.WhenAll(SendAsync(Deal(1, 0)), SendAsync(Deal(1, 0)));
        Assert.Equal([null, APIExceptionConstants.ALREADY_CLAIMED], answers.Select(x => x.ExpectedErrorKey).Order());
        var data = (await SendAsync(new())).VIPData!;
        Assert.Equal([(0, false, true), (1, true, false)], data.VipDeals!.Take(2).Select(x => (x.Key, x.Value[0].Claimed, x.Value[1].Claimed)));
        Assert.Equal((13, 1), (data.VipDeals!.Count, (await player.SendAsync<SyncResponse>(new SyncRequest())).FreeVIPDeals));
        foreach (var (level, index) in new[] { (13, 0), (0, 2), (-1, 0), (0, -1) })
            Assert.Equal(APIExceptionConstants.NOT_FOUND, (await SendAsync(Deal(level, index))).ExpectedErrorKey);
    }

    [Fact]
    public async Task A_chest_a_day()
    {
        Assert.Equal(2000, (await SendAsync(new() { Chest = true })).ChestPayout!.Currency!["Gold"]);
        Assert.False((await SendAsync(new())).VIPData!.VipChestClaimable);
        Assert.Equal(APIExceptionConstants.ALREADY_CLAIMED, (await SendAsync(new() { Chest = true })).ExpectedErrorKey);
        time.Now = time.Now.AddDays(1);
        await player.LoginAsync();
        Assert.True((await SendAsync(new())).VIPData!.VipChestClaimable);
    }

    /// <summary>Otherwise a typing error in the data would only be noticed by players who reach that level.</summary>
    [Fact]
    public async Task Each_level_has_its_chest_and_all_deals_are_filled()
    {
        var deals = (await SendAsync(new())).VIPData!.VipDeals!;
        string[] names = [.. deals.Keys.Select(VIPData.ChestOf), .. deals.Values.SelectMany(static x => x).Select(static x => x.Pkg)];
        var packages = (await player.SendAsync<PackageResponse>(new PackageRequest { Pkgs = [.. names] })).Incidentals.Packages!;
        Assert.Equal(names.Order(), packages.Keys.Order());
        Assert.All(packages.Values, x => Assert.True(x.CountAllItems > 0));
    }

    [Fact]
    public async Task A_rank_brings_its_present_once()
    {
        Task<IAPTrackClaimResponse> ClaimAsync(string item) =>
            player.SendAsync<IAPTrackClaimResponse>(new IAPTrackClaimRequest { Track = "StairwayTrack", Item = item });
        var items = (await player.SendAsync<IAPListResponse>(new IAPListRequest { Track = "StairwayTrack" })).TrackItems!;
        var (reached, beyond) = (items.Last(x => x.Progress >= x.Requirement), items.First(x => x.Progress < x.Requirement));
        Assert.True((await ClaimAsync(reached.Name!)).FreePayout!.CountAllItems > 0);
        Assert.Equal(APIExceptionConstants.ALREADY_CLAIMED, (await ClaimAsync(reached.Name!)).ExpectedErrorKey);
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED, (await ClaimAsync(beyond.Name!)).ExpectedErrorKey);
        Assert.Equal(APIExceptionConstants.NOT_FOUND, (await player.SendAsync<IAPListResponse>(new IAPListRequest { Track = "Nobody's" })).ExpectedErrorKey);
        Assert.All(items, x => Assert.NotEmpty(x.FreePkgId!));
        Assert.Equal(items.Count,
            (await player.SendAsync<PackageResponse>(new PackageRequest { Pkgs = items.ConvertAll(static x => x.FreePkgId!) })).Incidentals.Packages!.Count);
    }
}
