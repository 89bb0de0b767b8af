using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A battle on this machine, which the player fights by hand. The game ends such battles without a word; here one sees the result, and the battle again.</summary>
[Gallery("Battle", "Screens")]
public sealed class BattlePage() : ScreenPage("Battle", static _ => [new LocalBattleInfo { battleName = "Battle1" }])
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var battle = await base.OpenAsync(services) as BattleView;
        ShowResultsAsync(battle, services.Resolve<PopupFactory>(), services.Resolve<PlayerDataService>().Uid).Forget();
        return battle;
    }

    private static async Task ShowResultsAsync(BattleView? battle, PopupFactory popups, string? uid)
    {
        while (battle is not null)
        {
            await battle.WaitForExitAsync();
            if (battle.Outcome is not { } outcome || battle.ViewModel.Tally.Of(uid) is not { } summary)
                return;
            var inFront = summary.Fighters[0].Monster;
            BattleResultViewModel? result = outcome.winner == uid
                ? (await popups.ShowPopupOnTopAsync<BattleVictoryView>(inFront, null, true, null, summary))?.ViewModel
                : (await popups.ShowPopupOnTopAsync<BattleDefeatView>(inFront, true, null, summary))?.ViewModel;
            if (result is null || await result.WaitForNavigationInputAsync() != BattleNavigationOption.Replay)
                return;
            battle = await popups.ShowPopupOnTopAsync<BattleView>(battle.ViewModel.UserObjects![0]);
        }
    }
}

[Gallery("BattleConfirmation", "Screens")]
public sealed class BattleConfirmationPage()
    : ScreenPage("BattleConfirmation", static _ => [null, 4, PlatoonType.Main, "uibg_battlestreet", "CharWesAcademy", 27L, "Night Bus", 866_658L]);

[Gallery("BattleVictory", "Screens")]
public sealed class BattleVictoryPage() : ScreenPage("BattleVictory", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    new PackagePayout { Currency = new() { [Constants.FSTONES] = 20, ["Gold"] = 800 }, Tickets = new() { ["PrizeMoney"] = 15 } },
    false,
    null,
    SampleSummary(x),
])
{
    internal static BattleSummary SampleSummary(IComponentContext services)
    {
        var people = services.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>();
        (string Name, int Level, long Damage)[] team = [("CharDovAcademy", 36, 9_120), ("CharWesAcademy", 37, 21_400), ("CharLinAcademy", 34, 4_310), ("CharRoyAcademy", 35, 13_380)];
        return new(14, team.Sum(x => x.Damage), [.. team.Select(x => new BattleFighterSummary(people.Get(x.Name)!, x.Level, x.Damage, x.Damage / 21_400f))]);
    }
}

[Gallery("BattleDefeat", "Screens")]
public sealed class BattleDefeatPage() : ScreenPage("BattleDefeat", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    true,
    null,
    BattleVictoryPage.SampleSummary(x),
]);

[Gallery("ArenaAddChallenges", "Screens")]
public sealed class ArenaAddChallengesPage()
    : ScreenPage("ArenaAddChallenges", static x => [x.Resolve<PlayerDataService>().RefillablesProgress.GetValueOrDefault(RefillableCurrency.Arena)]);
