/*
 * Opens the war's screens, each page class naming its route and its gallery entry. HandAsync
 * prepares what a view is handed: WarScreenPage polls the war service first, and WarPage saves the
 * tutorial model before that. Pages derived from WarGroupsPage instead pass the groups, or the
 * player's own one, to their view's model. Pages derived from WarCastlePage go one step further:
 * OpenAsync opens the war, waits until its castles are loaded, picks one and leaves the last step
 * to ShowAsync.
 */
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
        // Awaited only for its effects; the arguments it returns are dropped in favour of the
        // war's own.
        await base.HandAsync(services);
        var wars = services.Resolve<WarService>();
        // Up to 50 tries with pauses of 0.1 s, so about 5 s plus the time of the calls. When they
        // run out, the page opens all the same.
        for (var tries = 0; tries < 50; tries++)
        {
            // A missing state or field gives null, and null > ticks is false, so it counts as not
            // ready. A phase end that already lies in the past also keeps the loop waiting.
            if ((await wars.GetFullWarStateTreeAsync(wars.CreateWarArgs().Instance!))?[nameof(WarClient.UtcTimeOfNextPhase)]?.GetValue<long>()
                > services.Resolve<ITimeService>().Now.Ticks)
            {
                break;
            }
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
        // Rank 0 stands for a group in which no house is the player's.
        rankings.PlayerGuildPowerRankText = WarBracketViewModel.TextOfRank(own.Houses.Find(static x => x.IsOwn)?.Rank ?? 0);
        rankings.Show(groups);
    }
}

[Gallery("WarBracket", "Screens")]
public sealed class WarBracketPage() : WarGroupsPage("WarBracket")
{
    protected override WarGroupsViewModel ModelOf(IVisualBase view) => ((WarBracketView)view).ViewModel;

    protected override void Show(IVisualBase view, List<WarGroup> groups, WarGroup own) =>
        ((WarBracketView)view).ViewModel.Show(own, own.Houses.Find(static x => x.IsOwn)?.Rank ?? 0);
}

/// <summary>Opens a castle of that war, or a screen behind it.</summary>
public abstract class WarCastlePage : WarPage
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        if (await base.OpenAsync(services) is not WarView { ViewModel: var war } view)
            return null;
        // ShowAsync works on the loaded war, and First() below would throw on an empty list of
        // castles.
        if (!await AwaitAsync(view, () => war.Map is not null && war.CurrentWarState is not null && war.WarDetails.CastleDetails.Count > 0))
            return null;
        // True sorts before false: a castle of the player's house wins even when nobody attacks
        // it, and an attack that meets defenders only decides between castles equal in that.
        await ShowAsync(services, war, war.WarDetails.CastleDetails.Values.OrderByDescending(static x => x.PlayerOwned)
            .ThenByDescending(static x => x.IsAttacked && x.DefendersCounter > 0).First().Id);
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

[Gallery("WarRewards", "Screens")]
public sealed class WarRewardsPage : WarCastlePage
{
    protected override Task ShowAsync(IComponentContext services, WarViewModel war, string castle)
    {
        // Ignores the castle chosen by OpenAsync and takes the first one worth 3 points; First
        // throws if the war has none.
        war.ShowRewardsForCastle(war.WarDetails.CastleDetails.Values.First(static x => x.Points == 3).Id);
        return Task.CompletedTask;
    }
}

[Gallery("WarRankings", "Screens")]
public sealed class WarRankingsPage() : WarScreenPage("WarRankings");

/// <summary>
/// Derives from HouseScreenPage directly and so skips the polling for a running war.
/// </summary>
[Gallery("WarTutorial", "Screens")]
public sealed class WarTutorialPage() : HouseScreenPage("WarTutorial");

[Gallery("ClusterTutorial", "Screens")]
public sealed class ClusterTutorialPage() : HouseScreenPage("ClusterTutorial");
