/*
 * Decides whether something in the campus may be built or raised, and prices it. CanUpgradeOrBuild
 * chooses the path by whether the name is built; the overloads that take a name look up the
 * building, and those that take the building check the rules, then the price, then the funds.
 * SpendCapital and SpendInspiration in the time skip take their first prices from here and
 * estimate the following ones themselves.
 */
namespace Duskmere;

/// <summary>What can be built or raised, and what it costs. A cost that there is none of is (-1, -1).</summary>
public sealed partial class ClientCampus
{
    /// <summary>
    /// Tells two refusals apart: false with this cost means unknown or against the rules, false
    /// with a real cost means that only the funds fall short.
    /// </summary>
    private static readonly (float, int) noCost = (-1, -1);

    public static (float Amount, int Index) BuildCost(CampusBuilding building) => CampusUtils.FormattedStringToAmount(building.BuildCost);

    /// <summary>Of the next level.</summary>
    public static (float Amount, int Index) UpgradeCost(CampusBuilding building, CampusBuildingData data)
    {
        // A LevelForMaxCost of -1 means that no level has the maximum price.
        if (building.LevelForMaxCost != -1 && data.Level >= building.LevelForMaxCost)
            return CampusUtils.MostExpensive;
        var costs = building.StaticLevelCosts;
        // The list holds the price of leaving level 1 first. With three entries, level 3 reads the
        // third, and level 4 extrapolates from the third by 1 level. The level must be at least 1
        // and the list must not be empty, or the indexing throws.
        return costs.Count >= data.Level
            ? CampusUtils.FormattedStringToAmount(costs[data.Level - 1])
            : CampusUtils.FormattedUpgradeCostStringToCost(costs[^1], data.Level - costs.Count, data.Level, building.LevelOffset);
    }

    /// <param name="conquestLevel">The tower's floor, which caps levels. None below 0.</param>
    public static bool CanLevelUp(long conquestLevel, CampusBuilding building, CampusBuildingData data) =>
        data.Level < CampusUtils.BUILDING_MAX_LEVEL && (conquestLevel < 0 || data.Level < CampusUtils.GetOffsetBuildingLevelCap(conquestLevel, building));

    public static bool CanUpgrade(
        float[] capital, int capitalIndex, long conquestLevel, CampusBuilding building, CampusBuildingData data, out (float Amount, int Index) cost)
    {
        cost = noCost;
        if (!CanLevelUp(conquestLevel, building, data))
            return false;
        // Set before the funds are checked, so a caller learns the price even when it can't be
        // paid.
        cost = UpgradeCost(building, data);
        return CanAfford(capital, capitalIndex, cost);
    }

    public static bool CanUpgrade(
        float[] capital, int capitalIndex, long conquestLevel, string name, CampusData campusData, Campus campus, out (float Amount, int Index) cost)
    {
        // Needed because the chain below stops early for a name that is unknown or not built,
        // before the inner call could set the cost.
        cost = noCost;
        return campus.TryGetBuilding(name, out var building) && campusData.TryGetBuilt(name, out var data)
            && CanUpgrade(capital, capitalIndex, conquestLevel, building, data, out cost);
    }

    public static bool CanBuild(
        float[] capital, int capitalIndex, CampusBuilding building, CampusData campusData, Campus campus, out (float Amount, int Index) cost)
    {
        cost = noCost;
        // The prerequisite only has to be built, at whatever level; null means there is none.
        if (campusData.ContainsBuilt(building.Name) || (building.Prereq != null && !campusData.ContainsBuilt(building.Prereq)))
            return false;
        cost = BuildCost(building);
        return CanAfford(capital, capitalIndex, cost);
    }

    public static bool CanBuild(float[] capital, int capitalIndex, string name, CampusData campusData, Campus campus, out (float Amount, int Index) cost)
    {
        cost = noCost;
        return campus.TryGetBuilding(name, out var building) && CanBuild(capital, capitalIndex, building, campusData, campus, out cost);
    }

    /// <summary>
    /// Built names must not reach CanBuild, which refuses them without a price.
    /// </summary>
    public static bool CanUpgradeOrBuild(
        float[] capital, int capitalIndex, long conquestLevel, string name, CampusData campusData, Campus campus, out (float Amount, int Index) cost) =>
        campusData.ContainsBuilt(name)
            ? CanUpgrade(capital, capitalIndex, conquestLevel, name, campusData, campus, out cost)
            : CanBuild(capital, capitalIndex, name, campusData, campus, out cost);

    /// <summary>For many levels at once. They must stay below the tower's cap, which a single level may reach.</summary>
    public static bool MeetsRequirementsToLevelBy(long conquestLevel, string name, CampusData campusData, Campus campus, int levels) =>
        campus.TryGetBuilding(name, out var building) && campusData.TryGetBuilt(name, out var data)
        && data.Level + levels <= CampusUtils.BUILDING_MAX_LEVEL
        && (conquestLevel < 0 || data.Level + levels < CampusUtils.GetOffsetBuildingLevelCap(conquestLevel, building));

    /// <summary>
    /// Throws instead of returning noCost if the report is unknown, not owned or at its highest
    /// level, so callers have to rule these out first, as SpendInspiration does.
    /// </summary>
    public static (float Amount, int Index) LevelUpReportCost(string reportName, CampusData campusData, Campus campus)
    {
        var report = campus.Reports.GetValueOrDefault(reportName) ?? throw new ArgumentException("Invalid reportName");
        var data = campusData.Reports?.GetValueOrDefault(reportName) ?? throw new ArgumentException("Missing report");
        if (data.Level >= CampusUtils.REPORT_MAX_LEVEL)
            throw new ArgumentException(ALREADY_MAX_LEVEL);
        return CampusUtils.FormattedReportUpgradeCostStringToCost(report.BaseUpgradeCost, data.Level);
    }
}
