/*
 * Provides gallery pages for a local battle, its confirmation, its outcomes and the arena's extra
 * challenges. Each page passes its screen a list of arguments whose order matters. Victory and
 * defeat share one made-up team summary, built from the real monster catalogue, so both show the
 * same fighters and figures.
 */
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
    SampleSummary(x),
])
{
    // Needs the four names below to be in the catalogue, because Get's result is used without a
    // null check.
    internal static BattleSummary SampleSummary(IComponentContext services)
    {
        var people = services.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>();
        (string Name, int Level, long Damage)[] team = [("CharDovAcademy", 36, 9_120), ("CharWesAcademy", 37, 21_400), ("CharLinAcademy", 34, 4_310), ("CharRoyAcademy", 35, 13_380)];
        // The total is 9,120 + 21,400 + 4,310 + 13,380 = 48,210. The last value of each fighter is
        // measured against the highest damage, not the total: 21,400 gives 1 and 9,120 about 0.43.
        // The float divisor prevents integer division, which would turn all but the top one into
        // 0. Whoever changes the highest damage must change the divisor too.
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

/// <summary>
/// Reads the player's real progress; a missing entry gives the default value.
/// </summary>
[Gallery("ArenaAddChallenges", "Screens")]
public sealed class ArenaAddChallengesPage()
    : ScreenPage("ArenaAddChallenges", static x => [x.Resolve<PlayerDataService>().RefillablesProgress.GetValueOrDefault(RefillableCurrency.Arena)]);
