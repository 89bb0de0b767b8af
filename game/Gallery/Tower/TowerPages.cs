using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Tower", "Screens")]
public sealed class TowerPage() : ScreenPage("Conquest");

[Gallery("Tower floors", "Screens")]
public sealed class InvestigationsPage() : ScreenPage("InvestigationConquestTower");

[Gallery("InvestigationSettings", "Screens")]
public sealed class InvestigationSettingsPage() : ScreenPage("InvestigationSettings", static _ => [SampleFloor.Details]);

[Gallery("Investigation", "Screens")]
public sealed class InvestigationPage() : ScreenPage("Investigation", static _ => [SampleFloor.Details, SampleFloor.Payouts]);

/// <summary>A floor with two recipes, and three rounds on it.</summary>
internal static class SampleFloor
{
    public static InvestigateFloorDetails Details => new(new()
    {
        RankXp = 8062, Gold = 8578, Dust = 2, Chest2Rate = 0.05f, Mob = "monLibraryGhost",
        RecipeLevel = 105, HasWater = true, HasPerf = true
    }, 33);

    public static List<PackagePayout> Payouts =>
    [
        new() { Currency = new() { [Constants.GOLD] = 8578 }, ImproveItems = new() { [ImproveItemName.PeculiarDust] = 2 },
            Recipes = new() { ["RecipePerf105"] = 1 } },
        new() { Currency = new() { [Constants.GOLD] = 8578 }, ImproveItems = new() { [ImproveItemName.PeculiarDust] = 2 } },
        new() { Currency = new() { [Constants.GOLD] = 8578 }, ImproveItems = new() { [ImproveItemName.PeculiarDust] = 2 },
            Recipes = new() { ["RecipeWater105"] = 1 } },
    ];
}
