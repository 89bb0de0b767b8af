/*
 * Provides gallery pages for battle screens, each handing its screen a fixed list of arguments by
 * position. BattlePage.Fight builds the local battle that both the plain battle page and the
 * generated tower pages start from. GuestPages reads the battle names from the client data and
 * yields one page for each matching fight. The confirmation and result pages use sample opponents,
 * payouts and progress instead of a battle that was really fought.
 */
using System.Text.Json;
using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A battle on this machine, which the player fights by hand.</summary>
[Gallery("Battle", "Screens")]
public sealed class BattlePage() : ScreenPage("Battle", static _ => [Fight("Battle1")])
{
    /// <summary>
    /// Claiming a victory completes at once with a null payout, so no reward has to be fetched for
    /// these fights.
    /// </summary>
    internal static LocalBattleInfo Fight(string name) => new() { battleName = name, ClaimVictory = static () => Task.FromResult<PackagePayout?>(null) };
}

/// <summary>A page for each fight in the tower that the player fights by hand, without the way up.</summary>
internal sealed class GuestPages : IGallerySource
{
    public IEnumerable<(string Name, string Group, Func<GalleryPage> Create)> Find()
    {
        // Disposed when Find returns. The collection expression below therefore has to run the
        // whole query first; a lazy sequence would read the document after its disposal.
        using var battles = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6", "ClientBattleData.json")));
        // Property names serve as battle names, and the ordinal test keeps those that begin with
        // exactly "Stage": "Stage1" would pass, "stage1" and "Battle1" would not. Every page
        // captures its own name and uses it as both battle and guest, on a copy made by "with".
        return [.. battles.RootElement.GetProperty("BattleData").EnumerateObject().Select(static x => x.Name)
            .Where(static x => x.StartsWith("Stage", StringComparison.Ordinal))
            .Select(static x => (x, "Fights", (Func<GalleryPage>)(() => new ScreenPage("Battle", _ => [BattlePage.Fight(x) with { Guest = x }]))))];
    }
}

/// <summary>
/// The arguments are matched by position, so a null has to stay to hold its place. Here the
/// opponent is given by name.
/// </summary>
[Gallery("BattleConfirmation", "Screens")]
public sealed class BattleConfirmationPage()
    : ScreenPage("BattleConfirmation", static _ => [null, 4, PlatoonType.Main, "uibg_battlestreet", "CharWesAcademy", 27L]);

/// <summary>The confirmation before a floor of the tower, where the opponents are known.</summary>
[Gallery("BattleConfirmation of a floor", "Screens")]
public sealed class FloorConfirmationPage() : ScreenPage("BattleConfirmation", static x =>
{
    /// <summary>
    /// Both names must exist in the monster catalogue, since the results are used without a null
    /// check. Unlike the page above, this one hands over a built opponent and a list of guests in
    /// the last two places.
    /// </summary>
    var people = x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>();
    return
    [
        null, 1, PlatoonType.Main, "uibg_battlestreet", new MonsterInstance { ModelType = "monTeapotDragon", Xp = 20_000 },
        new List<TowerGuest> { new(people.Get("monTeapotDragon")!, 2), new(people.Get("monInkMoth")!, 1) },
    ];
});

/// <summary>
/// Shows a victory with a payout and leaves the last place, for arena progress, null.
/// </summary>
[Gallery("BattleVictory", "Screens")]
public sealed class BattleVictoryPage() : ScreenPage("BattleVictory", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    new PackagePayout { Currency = new() { [Constants.FSTONES] = 20, ["Gold"] = 800 }, Tickets = new() { ["PrizeMoney"] = 15 } },
    false,
    null,
]);

/// <summary>
/// The reverse of the plain victory: no payout, but arena progress in the last place.
/// </summary>
[Gallery("BattleVictory in the grand arena", "Screens")]
public sealed class GrandArenaVictoryPage() : ScreenPage("BattleVictory", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    null,
    true,
    new ClusterArenaProgressViewModel(880, 1_010),
]);

[Gallery("BattleDefeat", "Screens")]
public sealed class BattleDefeatPage() : ScreenPage("BattleDefeat", static x =>
[
    x.Resolve<IModelMultiContainerProvider>().GetProvider<Monster>().Get("CharWesAcademy"),
    false,
    null,
]);

/// <summary>
/// A player without an entry for this currency gets the default value instead of an exception.
/// </summary>
[Gallery("ArenaAddChallenges", "Screens")]
public sealed class ArenaAddChallengesPage()
    : ScreenPage("ArenaAddChallenges", static x => [x.Resolve<Refills>().Progress.GetValueOrDefault(RefillableCurrency.Arena)]);
