using System.Globalization;
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens the war between servers. In a new world its groups come after some minutes; until then, houses of the player's own server stand in.</summary>
public abstract class WarGroupsPage(string route) : WarScreenPage(route)
{
    private static readonly string[] servers = ["First Light", "Second Bell", "Third Candle"];

    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is not null)
            FillAsync(view, services).Forget();
        return view;
    }

    protected abstract WarGroupsViewModel ModelOf(IVisualBase view);

    protected abstract void Show(IVisualBase view, List<WarGroup> groups, WarGroup own);

    private async Task FillAsync(IVisualBase view, IComponentContext services)
    {
        var wars = services.Resolve<WarService>();
        if (!await AwaitAsync(view, () => !ModelOf(view).IsLoading) || ModelOf(view).HasGroups
            || await wars.GetWarCacheAsync(wars.CreateWarArgs().Instance!) is not var (cached, people) || cached.Scores is not { } scores)
        {
            return;
        }
        var own = services.Resolve<HouseMembership>().Gid;
        var houses = scores.Select((x, i) => new WarBanner(
            people.Guilds![x.Gid].Name, servers[i % servers.Length], people.Guilds[x.Gid].Icon!, i / 3 + 1, i + 1,
            x.Score.ToString("N0", CultureInfo.InvariantCulture), x.Gid == own)).ToArray();
        // The last place of this group stays empty.
        houses[^1] = WarBanner.Free(WarConstants.GUILDS_PER_CLUSTER_WAR);
        List<WarGroup> groups = [.. new[] { WarConstants.LEGEND_GROUP, WarConstants.HERO_GROUP, WarConstants.VETERAN_GROUP }
            .Select((league, i) => new WarGroup(WarConstants.InstanceNameFromValues("LongNight", league, 1),
                [.. houses.Where((_, place) => place % 3 == i).Take(WarConstants.GUILDS_PER_CLUSTER_WAR)], cached.WarEndUTC, IsHere: false))];
        groups = groups.ConvertAll(static x => x with { IsHere = x.IsOwn });
        Show(view, groups, groups.Find(static x => x.IsOwn) ?? groups[0]);
    }
}
