using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A raid screen during an open raid. A word after the page's name chooses the opponent, such as monGargoyle.</summary>
public abstract class RaidScreenPage(string route) : ScreenPage(route)
{
    private const long HourLeft = 3240;

    public override int MaxWords => 1;

    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var raids = services.Resolve<RaidService>();
        var wanted = Host.Current.Part<GalleryPages>().Words.FirstOrDefault();
        var reply = await raids.AskAsync(new() { GetRaids = true });
        var raid = (await raids.DescribeAsync(reply?.Raids?.Values ?? Enumerable.Empty<RaidCategoryClient>()))
            .LastOrDefault(x => wanted is null || x.Monster == wanted)
            ?? new(new()
            {
                RaidName = "Raid1", Monster = wanted ?? "monDustbunny", BossHp = 35000 / RaidCategoryClient.PartsOfHp, FirstRewardPkg = "RaidFirst1",
                RepeatRewardPkg = "RaidAgain1"
            }, null, null);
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
        var found = await services.Resolve<INetworkService>().Do(new ArenaRequest { GetTargets = true })
            .ResponseHandling(ResponseHandling.None).FetchAsync<ArenaResponse>();
        return found?.UserRows is [var one, var two, ..] ? (one.Uid!, two.Uid!) : ("ONE", "TWO");
    }
}
