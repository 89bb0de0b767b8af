using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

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
        var outcome = new RaidResponse
        {
            Hits = new() { [player.Uid!] = 21400, ["ONE"] = 12300, ["TWO"] = 9800 }, BossHp = 35000, HadBonusCharacter = true,
            Payout = new() { Currency = new() { [Constants.FSTONES] = 30 } }
        };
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
    protected override Task<object?[]> HandAsync(RaidCategoryViewModel raid, long end, RaidService raids, IComponentContext services) =>
        Task.FromResult<object?[]>(
        [
            services.Resolve<IModelContainerProvider<Monster>>().Get("CharWesAcademy"),
            new PackagePayout { Currency = new() { [Constants.FSTONES] = 30 }, Tickets = new() { [Constants.HOUSE_MEDAL] = 8 } },
            raid,
        ]);
}
