using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A raid screen during an open raid. A word after the page's name chooses the opponent, such as monGargoyle.</summary>
public abstract class RaidScreenPage(string route) : ScreenPage(route)
{
    private const long HourLeft = 3240;

    public override int MostWords => 1;

    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var raids = services.Resolve<RaidService>();
        var wanted = Host.Current.Part<GalleryPages>().Words.FirstOrDefault();
        var reply = await raids.AskAsync(new() { GetRaids = true });
        var raid = (await raids.DescribeAsync(reply?.Raids?.Values ?? Enumerable.Empty<RaidCategoryClient>())).LastOrDefault(x => wanted is null || x.Monster == wanted)
            ?? new(new() { RaidName = "Raid1", Monster = wanted ?? "monDustbunny", BossHp = 35000 / RaidCategoryClient.PartsOfHp, FirstRewardPkg = "RaidFirst1", RepeatRewardPkg = "RaidAgain1" }, null, null);
        return await HandAsync(raid, raids.Now + (reply?.RaidTiming is > 0 and var left ? left : HourLeft), raids, services);
    }

    protected abstract Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services);

    /// <summary>A full room, whether raids are open or not.</summary>
    protected static RaidClient Sample(PlayerProfile player, string one = "ONE", string two = "TWO") => new()
    {
        RaidName = "Raid1", RaidID = "SAMPLE", Creator = player.Uid!, UsersReady = [], MobMaxHp = 35000,
        UserMobs = new() { [player.Uid!] = ["CharWesAcademy"], [one] = ["CharEmiAcademy"], [two] = ["CharFinAcademy"] },
    };

    /// <summary>Two players whom the server knows.</summary>
    protected static async Task<(string One, string Two)> FindGuestsAsync(IComponentContext services)
    {
        var found = await services.Resolve<INetworkService>().Do(new ArenaRequest { GetTargets = true }).ResponseHandling(ResponseHandling.None).FetchAsync<ArenaResponse>();
        return found?.UserRows is [var one, var two, ..] ? (one.Uid!, two.Uid!) : ("ONE", "TWO");
    }
}

[Gallery("RaidList", "Screens")]
public sealed class RaidListPage() : RaidScreenPage("RaidList")
{
    protected override async Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services)
    {
        var (one, two) = await FindGuestsAsync(services);
        return [new List<RaidClient> { Room(one), Room(two) }, raid, end, raids.Now];

        static RaidClient Room(string host) => new()
        {
            RaidName = "Raid1", RaidID = host, Creator = host, UsersReady = [], MobMaxHp = 35000, UserMobs = new() { [host] = ["CharEmiAcademy"] },
        };
    }
}

[Gallery("RaidLobby", "Screens")]
public sealed class RaidLobbyPage() : RaidScreenPage("RaidLobby")
{
    protected override async Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services) =>
        [(await raids.AskAsync(new() { Create = new() { Name = raid.RaidName } }, ResponseHandling.None))?.RaidState ?? await SampleAsync(services), raid, end];

    private static async Task<RaidClient> SampleAsync(IComponentContext services)
    {
        var (one, two) = await FindGuestsAsync(services);
        var room = Sample(services.Resolve<PlayerProfile>(), one, two);
        room.RaidID = null!;
        return room;
    }
}

[Gallery("RaidBattle", "Screens")]
public sealed class RaidBattlePage() : RaidScreenPage("RaidBattle")
{
    protected override Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services)
    {
        var player = services.Resolve<PlayerProfile>();
        var outcome = new RaidResponse { Hits = new() { [player.Uid!] = 21400, ["ONE"] = 12300, ["TWO"] = 9800 }, BossHp = 35000, HadBonusCharacter = true, Payout = new() { Currency = new() { [Constants.FSTONES] = 30 } } };
        var members = new List<RaidUserViewModel>
        {
            new() { User = player.User, Self = true, Ready = true },
            new() { User = new() { Uid = "ONE", CustomName = "Silas M", Favorite = "CharEmiAcademy" }, Ready = true },
            new() { User = new() { Uid = "TWO", CustomName = "Tea at Two", Favorite = "CharFinAcademy" }, Ready = true },
        };
        return Task.FromResult<object?[]>([outcome, Sample(player), raid, members]);
    }
}

[Gallery("RaidVictory", "Screens")]
public sealed class RaidVictoryPage() : RaidScreenPage("RaidVictory")
{
    protected override Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services) => Task.FromResult<object?[]>(
    [
        services.Resolve<IModelContainerProvider<Monster>>().Get("CharWesAcademy"),
        new PackagePayout { Currency = new() { [Constants.FSTONES] = 30 }, Tickets = new() { [Constants.HOUSE_MEDAL] = 8 } },
        raid,
    ]);
}
