using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player who has just moved in with neighbours.</summary>
public abstract class HouseScreenPage(string route) : ScreenPage(route)
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var houses = services.Resolve<HouseService>();
        // The neighbours carry their boxes in at this very moment.
        for (var tries = 0; services.Resolve<HouseMembership>().Guild is null && tries < 50; tries++)
        {
            if ((await houses.CommandAsync(new() { GuildAutoSearch = true }))?.SearchResults?.Find(static x => x.GuildType == GuildType.Open) is { } open)
                await houses.CommandAsync(new() { GuildJoin = open.Gid });
            else
                await Wait.Seconds(0.1);
        }
        await services.Resolve<ChatService>().NotifyGuildJoined(tokenRefresh: false);
        services.Resolve<HouseMembership>().NextLogin = long.MaxValue;
        var scene = await houses.CommandAsync(new() { GuildFishAndCatsCheck = true });
        return Objects(houses.Known(scene?.Fish), houses.Known(scene?.Cats), services);
    }

    protected virtual object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) => [fish, cats];
}
