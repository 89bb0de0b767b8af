using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A battle on this machine, which the player fights by hand.</summary>
[Gallery("Battle", "Screens")]
public sealed class BattlePage() : ScreenPage("Battle", static _ => [new LocalBattleInfo { battleName = "Battle1" }]);

[Gallery("BattleConfirmation", "Screens")]
public sealed class BattleConfirmationPage()
    : ScreenPage("BattleConfirmation", static _ => [null, 4, PlatoonType.Main, "uibg_battlestreet", "CharWesAcademy", 27L]);

[Gallery("BattleVictory", "Screens")]
public sealed class BattleVictoryPage() : ScreenPage("BattleVictory", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    new PackagePayout { Currency = new() { [Constants.FSTONES] = 20, ["Gold"] = 800 }, Tickets = new() { ["PrizeMoney"] = 15 } },
    false,
    null,
]);

[Gallery("BattleDefeat", "Screens")]
public sealed class BattleDefeatPage() : ScreenPage("BattleDefeat", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    false,
    new ClusterArenaProgressViewModel(500, 950),
]);

[Gallery("ArenaAddChallenges", "Screens")]
public sealed class ArenaAddChallengesPage()
    : ScreenPage("ArenaAddChallenges", static x => [x.Resolve<PlayerDataService>().RefillablesProgress.GetValueOrDefault(RefillableCurrency.Arena)]);
