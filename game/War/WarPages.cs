using System.Globalization;
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Waits until the player has a house and the server's war has begun. A new world first makes up for the days before.</summary>
public abstract class WarScreenPage(string route) : HouseScreenPage(route)
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await base.HandAsync(services);
        var wars = services.Resolve<WarService>();
        for (var tries = 0; tries < 50; tries++)
        {
            if ((await wars.GetFullWarStateTreeAsync(wars.CreateWarArgs().Instance!))?[nameof(WarClient.UtcTimeOfNextPhase)]?.GetValue<long>() > services.Resolve<ITimeService>().Now.Ticks)
                break;
            await Wait.Seconds(0.1);
        }
        return [wars.CreateWarArgs()];
    }
}

[Gallery("War", "Screens")]
public class WarPage() : WarScreenPage("War")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await new WarTutorialViewModel(services.Resolve<AccountVariables>()).SaveAsync();
        return await base.HandAsync(services);
    }
}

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
        if (!await AwaitAsync(view, () => !ModelOf(view).IsLoading) || ModelOf(view).HasGroups || await wars.GetWarCacheAsync(wars.CreateWarArgs().Instance!) is not var (cached, people) || cached.Scores is not { } scores)
            return;
        var own = services.Resolve<HouseMembership>().Gid;
        var houses = scores.Select((x, i) => new WarBanner(
            people.Guilds![x.Gid].Name, servers[i % servers.Length], people.Guilds[x.Gid].Icon!, i / 3 + 1, i + 1, x.Score.ToString("N0", CultureInfo.InvariantCulture), x.Gid == own)).ToArray();
        // The last place of this group stays empty.
        houses[^1] = WarBanner.Free(WarConstants.GUILDS_PER_CLUSTER_WAR);
        List<WarGroup> groups = [.. new[] { WarConstants.LEGEND_GROUP, WarConstants.HERO_GROUP, WarConstants.VETERAN_GROUP }
            .Select((league, i) => new WarGroup(WarConstants.InstanceNameFromValues("LongNight", league, 1), [.. houses.Where((_, place) => place % 3 == i).Take(WarConstants.GUILDS_PER_CLUSTER_WAR)], cached.WarEndUTC, IsHere: false))];
        groups = groups.ConvertAll(static x => x with { IsHere = x.IsOwn });
        Show(view, groups, groups.Find(static x => x.IsOwn) ?? groups[0]);
    }
}

[Gallery("WarEntry", "Screens")]
public sealed class WarEntryPage() : WarGroupsPage("WarEntry")
{
    protected override WarGroupsViewModel ModelOf(IVisualBase view) => ((WarEntryView)view).ViewModel;

    protected override void Show(IVisualBase view, List<WarGroup> groups, WarGroup own) => ((WarEntryView)view).ViewModel.Show(own);
}

[Gallery("ClusterWarRankings", "Screens")]
public sealed class ClusterWarRankingsPage() : WarGroupsPage("ClusterWarRankings")
{
    protected override WarGroupsViewModel ModelOf(IVisualBase view) => ((ClusterWarRankingsView)view).ViewModel;

    protected override void Show(IVisualBase view, List<WarGroup> groups, WarGroup own)
    {
        var rankings = ((ClusterWarRankingsView)view).ViewModel;
        rankings.PlayerGuildPowerRankText = WarBracketViewModel.TextOfRank(own.Houses.Find(static x => x.IsOwn)?.Rank ?? 0);
        rankings.Show(groups);
    }
}

[Gallery("WarBracket", "Screens")]
public sealed class WarBracketPage() : WarGroupsPage("WarBracket")
{
    protected override WarGroupsViewModel ModelOf(IVisualBase view) => ((WarBracketView)view).ViewModel;

    protected override void Show(IVisualBase view, List<WarGroup> groups, WarGroup own) => ((WarBracketView)view).ViewModel.Show(own, own.Houses.Find(static x => x.IsOwn)?.Rank ?? 0);
}

/// <summary>Opens a castle of that war, or a screen behind it.</summary>
public abstract class WarCastlePage : WarPage
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        if (await base.OpenAsync(services) is not WarView { ViewModel: var war } view)
            return null;
        if (!await AwaitAsync(view, () => war.Map is not null && war.CurrentWarState is not null && war.WarDetails.CastleDetails.Count > 0))
            return null;
        await ShowAsync(services, war, war.WarDetails.CastleDetails.Values.OrderByDescending(static x => x.PlayerOwned).ThenByDescending(static x => x.IsAttacked && x.DefendersCounter > 0).First().Id);
        return view;
    }

    protected abstract Task ShowAsync(IComponentContext services, WarViewModel war, string castle);
}

[Gallery("WarCastle", "Screens")]
public sealed class WarCastleDetailsPage : WarCastlePage
{
    protected override Task ShowAsync(IComponentContext services, WarViewModel war, string castle)
    {
        war.OnPlayerClickedCastle(castle);
        return Task.CompletedTask;
    }
}

[Gallery("WarPlatoons", "Screens")]
public sealed class WarPlatoonsPage : WarCastlePage
{
    protected override Task ShowAsync(IComponentContext services, WarViewModel war, string castle) => war.ShowPlayerDeploymentsForCastleAsync(castle);
}

/// <summary>A castle with a new fight every few seconds, independent of the war.</summary>
[Gallery("Castle", "Screens")]
public sealed class WarFightsPage : WarCastlePage
{
    private const int Teams = 5;

    protected override async Task ShowAsync(IComponentContext services, WarViewModel war, string castle)
    {
        war.OnPlayerClickedCastle(castle);
        var popups = services.Resolve<PopupFactory>();
        if (!await AwaitAsync(war.View!, () => popups.GetCurrentPopup() is WarCastleDetailsView))
            return;
        // The real events at this castle would interfere.
        services.Resolve<WarService>().UnregisterWarListener(war.Instance, war);
        PlayAsync((WarCastleDetailsView)popups.GetCurrentPopup()!, war).Forget();
    }

    /// <summary>Waits until the attackers have moved in.</summary>
    private static async Task PlayAsync(WarCastleDetailsView view, WarViewModel war)
    {
        var owner = view.ViewModel.CastleDetails!.Owner;
        var houses = war.CachedClient!.Platoons!.Keys.GroupBy(war.GetGidOfPlatoon).Where(static x => x.Key is not null).OrderByDescending(x => x.Key == owner).ThenByDescending(static x => x.Count()).Take(2).ToArray();
        var (attackers, defenders) = (houses[1].Take(Teams).ToList(), houses[0].Take(Teams).ToList());
        var state = new WarBattleState(houses[1].Key, houses[0].Key, attackers, defenders, null, []);
        for (var fights = 1; defenders.Count > 0; fights++)
        {
            view.ViewModel.Play(state);
            await Wait.Seconds(2);
            if (view.IsDestroyed)
                return;
            var won = fights % 3 != 0;
            var fight = new WarBattleResult { Attacker = attackers[0], Defender = defenders[0], AttackerWon = won, AttackerKillsAtTime = fights };
            List<string> line = [won ? "WarWonAgainstFormat" : "WarDefendedAgainstFormat", UidOf(won ? attackers : defenders), UidOf(won ? defenders : attackers), "1"];
            (attackers, defenders) = won ? (attackers, defenders[1..]) : (attackers[1..], defenders);
            state = state with { Attackers = attackers, Defenders = defenders, Battle = fight, Log = [.. state.Log, line] };
        }
        List<string> conquest = ["WarConqueredByFormat", view.ViewModel.CastleDetails!.NameKey, houses[1].Key!];
        view.ViewModel.Play(state with { AttackingHouse = houses[0].Key, DefendingHouse = houses[1].Key, Attackers = [], Defenders = attackers, Log = [.. state.Log, conquest] });
    }

    private static string UidOf(List<string> teams) => WarService.OwnerOfPlatoonInstanceKey(teams[0])!;
}

[Gallery("WarRewards", "Screens")]
public sealed class WarRewardsPage : WarCastlePage
{
    protected override Task ShowAsync(IComponentContext services, WarViewModel war, string castle)
    {
        war.ShowRewardsForCastle(war.WarDetails.CastleDetails.Values.First(static x => x.Points == 3).Id);
        return Task.CompletedTask;
    }
}

[Gallery("WarRankings", "Screens")]
public sealed class WarRankingsPage() : WarScreenPage("WarRankings");

[Gallery("WarTutorial", "Screens")]
public sealed class WarTutorialPage() : HouseScreenPage("WarTutorial");

[Gallery("ClusterTutorial", "Screens")]
public sealed class ClusterTutorialPage() : HouseScreenPage("ClusterTutorial");
