using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The running war of the player's server, as somebody sees it who has just moved into a house.</summary>
[Gallery("War", "Screens")]
public class WarPage() : HouseScreenPage("War")
{
    /// <summary>A world that was made a moment ago makes up for the days before.</summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        await base.HandAsync(services);
        await new WarTutorialViewModel(services.Resolve<PlayerDataService>()).SaveAsync();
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

[Gallery("WarEntry", "Screens")]
public sealed class WarEntryPage() : HouseScreenPage("WarEntry");

/// <summary>A castle of that war, or what lies behind it.</summary>
public abstract class WarCastlePage : WarPage
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        if (await base.OpenAsync(services) is not WarView { ViewModel: var war } view)
            return null;
        await Wait.Until(() => war.Map is not null && war.CurrentWarState is not null && war.WarDetails.CastleDetails.Count > 0);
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

/// <summary>A castle over which somebody fights every few seconds, whatever happens in the war.</summary>
[Gallery("Castle", "Screens")]
public sealed class WarFightsPage : WarCastlePage
{
    private const int Teams = 5;

    protected override async Task ShowAsync(IComponentContext services, WarViewModel war, string castle)
    {
        war.OnPlayerClickedCastle(castle);
        var popups = services.Resolve<PopupFactory>();
        await Wait.Until(() => popups.GetCurrentPopup() is WarCastleDetailsView);
        PlayAsync((WarCastleDetailsView)popups.GetCurrentPopup()!, war).Forget();
    }

    /// <summary>Until the attackers have moved in.</summary>
    private static async Task PlayAsync(WarCastleDetailsView view, WarViewModel war)
    {
        var houses = war.CachedClient!.Platoons!.Keys.GroupBy(war.GetGidOfPlatoon).Where(static x => x.Key is not null && x.Count() >= Teams).Take(2).ToArray();
        var (attackers, defenders) = (houses[0].Take(Teams).ToList(), houses[1].Take(Teams).ToList());
        var state = new WarBattleState(houses[0].Key, houses[1].Key, attackers, defenders, null, []);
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
        List<string> conquest = ["WarConqueredByFormat", view.ViewModel.CastleDetails!.NameKey, houses[0].Key!];
        view.ViewModel.Play(state with { AttackingHouse = houses[1].Key, DefendingHouse = houses[0].Key, Attackers = [], Defenders = attackers, Log = [.. state.Log, conquest] });
    }

    private static string UidOf(List<string> teams) => WarService.OwnerOfPlatoonInstanceKey(teams[0])!;
}

[Gallery("WarRankings", "Screens")]
public sealed class WarRankingsPage() : HouseScreenPage("WarRankings");

[Gallery("ClusterWarRankings", "Screens")]
public sealed class ClusterWarRankingsPage() : HouseScreenPage("ClusterWarRankings");

[Gallery("WarTutorial", "Screens")]
public sealed class WarTutorialPage() : HouseScreenPage("WarTutorial");
