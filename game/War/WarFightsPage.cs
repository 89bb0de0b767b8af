using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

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
        var houses = war.CachedClient!.Platoons!.Keys.GroupBy(war.GetGidOfPlatoon).Where(static x => x.Key is not null).OrderByDescending(x => x.Key == owner)
            .ThenByDescending(static x => x.Count()).Take(2).ToArray();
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
            List<string> line = [won ? "WarWonAgainstFormat" : "WarDefendedAgainstFormat",
                UidOf(won ? attackers : defenders), UidOf(won ? defenders : attackers), "1"];
            (attackers, defenders) = won ? (attackers, defenders[1..]) : (attackers[1..], defenders);
            state = state with { Attackers = attackers, Defenders = defenders, Battle = fight, Log = [.. state.Log, line] };
        }
        List<string> conquest = ["WarConqueredByFormat", view.ViewModel.CastleDetails!.NameKey, houses[1].Key!];
        view.ViewModel.Play(state with
        {
            AttackingHouse = houses[0].Key,
            DefendingHouse = houses[1].Key,
            Attackers = [],
            Defenders = attackers,
            Log = [.. state.Log, conquest]
        });
    }

    private static string UidOf(List<string> teams) => WarService.OwnerOfPlatoonInstanceKey(teams[0])!;
}
