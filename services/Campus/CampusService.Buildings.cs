/*
 * Works out what is built, what the next step costs and whether it can be taken, by pairing the
 * catalogue in campus with the player's state in State. Names are looked up here, while prices,
 * funds and requirements are reckoned by ClientCampus. The cost methods feed the checks and the
 * texts, where a negative index stands for "no price". Milestones are measured from
 * lastMilestonePayoutLevel, which the server's answers raise.
 */
using Duskmere;

namespace Nightlore;

/// <summary>The buildings: which there are, which can be built or raised, and for how much. "Override" arguments take the place of the present state.</summary>
public sealed partial class CampusService
{
    /// <summary>
    /// Reads the catalogue by key, so the name must be in it. The DataFor methods read the player's
    /// state instead and give null for what isn't there.
    /// </summary>
    public CampusClassroom GetClassroom(string name) => campus.Classrooms[name];

    public CampusPlayroom GetPlayroom(string name) => campus.Playrooms[name];

    public CampusObject GetObject(string name) => campus.Objects[name];

    public CampusReport GetReport(string name) => campus.Reports[name];

    public CampusClassroomData? DataForClassroom(string name) => State?.Classrooms?.GetValueOrDefault(name);

    public CampusBuildingData? DataForPlayroom(string name) => State?.Playrooms?.GetValueOrDefault(name);

    public CampusBuildingData? DataForObject(string name) => State?.Objects?.GetValueOrDefault(name);

    public CampusReportData? DataForReport(string name) => State?.Reports?.GetValueOrDefault(name);

    /// <summary>
    /// The comparison with true turns a missing state into false. The building is then null, so
    /// callers may use it only after true.
    /// </summary>
    public bool TryGetBuilt(string name, out CampusBuildingData? building, CampusData? overrideData = null)
    {
        building = null;
        return (overrideData ?? State)?.TryGetBuilt(name, out building) == true;
    }

    public bool IsClassroom(string name) => campus.IsClassroom(name);

    public bool IsPlayroom(string name) => campus.IsPlayroom(name);

    public bool IsObject(string name) => campus.IsObject(name);

    /// <summary>
    /// Both lookups must succeed: a building that the catalogue knows but the player hasn't built
    /// has missingCost, not the price of building it.
    /// </summary>
    public (float Amount, int Index) UpgradeCost(string name, CampusData? overrideData = null) =>
        campus.TryGetBuilding(name, out var building) && TryGetBuilt(name, out var built, overrideData)
            ? ClientCampus.UpgradeCost(building, built!) : missingCost;

    public string UpgradeCostFormattedString(string name)
    {
        var (amount, index) = UpgradeCost(name);
        // Index 0 is a real price without a letter, so only a negative index means that there is
        // none.
        return index < 0 ? "" : CampusUtils.AmountToFormattedString(amount, index);
    }

    /// <summary>
    /// Only what is overridden changes. With overrideData alone the cost follows the given state,
    /// but funds and tower floor are still the present ones, so a caller who reckons several
    /// upgrades ahead must pass the remaining funds too.
    /// </summary>
    public bool CanUpgrade(
        string name, out (float Amount, int Index) cost, CampusData? overrideData = null, float[]? overrideOnHand = null, int? overrideIndex = null)
    {
        cost = missingCost;
        return (overrideData ?? State) is { } state
            && ClientCampus.CanUpgrade(overrideOnHand ?? Capital, overrideIndex ?? CapitalIndex, ConquestLevel, name, state, campus, out cost);
    }

    public bool CanAfford((float Amount, int Index) cost, float[]? overrideOnHand = null, int? overrideIndex = null) =>
        ClientCampus.CanAfford(overrideOnHand ?? Capital, overrideIndex ?? CapitalIndex, cost);

    public bool CanBuildAny() => AllBuildings.Any(x => CanBuild(x.Name));

    public bool CanUpgradeAnyReport() => State?.Reports?.Keys.Any(x => CanUpgradeReport(x)) == true;

    public bool CanBuild(string name, CampusData? overrideData = null) =>
        (overrideData ?? State) is { } state && ClientCampus.CanBuild(Capital, CapitalIndex, name, state, campus, out _);

    /// <summary>
    /// A building without a prerequisite passes even before there is a state; a name that the
    /// catalogue lacks never does.
    /// </summary>
    public bool BuildPreReqMet(string name) =>
        campus.TryGetBuilding(name, out var building) && (building.Prereq is null || State?.ContainsBuilt(building.Prereq) == true);

    public bool MeetsRequirementsToLevelBy(string name, int levels, CampusData? overrideData = null) =>
        (overrideData ?? State) is { } state && ClientCampus.MeetsRequirementsToLevelBy(ConquestLevel, name, state, campus, levels);

    /// <summary>
    /// The level shown is the stored one plus the building's offset, so level 5 with an offset of
    /// 10 reads 15. What isn't built shows 0, without the offset.
    /// </summary>
    public int VisualLevelForBuilding(string name, CampusData? overrideData = null) =>
        campus.TryGetBuilding(name, out var building) && TryGetBuilt(name, out var built, overrideData) ? built!.Level + building.LevelOffset : 0;

    /// <summary>
    /// A report at REPORT_MAX_LEVEL has missingCost, which is how CanUpgradeReport comes to refuse
    /// it.
    /// </summary>
    public (float Amount, int Index) UpgradeReportCost(string name, CampusData? overrideData = null) =>
        (overrideData ?? State) is { } state && campus.Reports.ContainsKey(name)
            && state.Reports?.GetValueOrDefault(name) is { Level: < CampusUtils.REPORT_MAX_LEVEL }
            ? ClientCampus.LevelUpReportCost(name, state, campus)
            : missingCost;

    public string? UpgradeReportCostFormattedString(string name, CampusData? overrideData = null)
    {
        var (amount, index) = UpgradeReportCost(name, overrideData);
        return index < 0 ? null : CampusUtils.AmountToFormattedString(amount, index);
    }

    public bool CanUpgradeReport(string name, float[]? overrideOnHand = null, int? overrideIndex = null, CampusData? overrideData = null)
    {
        var cost = UpgradeReportCost(name, overrideData);
        // Reports are paid with inspiration, buildings with capital. A missing cost is turned down
        // before funds are compared.
        return cost.Index >= 0 && ClientCampus.CanAfford(overrideOnHand ?? Inspiration, overrideIndex ?? InspirationIndex, cost);
    }

    /// <summary>True when a classroom has room and a character has no seat yet.</summary>
    public bool CanAssignCharacters()
    {
        var seated = GetCharactersInClassrooms();
        return AllClassroomData.Any(HasRoom) && characters.AllOwnedCharacters().Exists(x => !seated.ContainsKey(x));

        // An empty classroom has room on any floor. Further seats need the floor that allows many,
        // and then count up to the classroom's own limit: with a limit of 3, two seated leave room
        // and three don't.
        bool HasRoom(CampusClassroomData classroom) => classroom.AssignedMobs is not { Count: > 0 } mobs
            || (CanAssignMultipleCharactersToClassrooms && mobs.Count < GetClassroom(classroom.Name!).MaxCharacters);
    }

    /// <summary>The classroom of each character who sits in one.</summary>
    public Dictionary<string, string> GetCharactersInClassrooms() => State is { } state ? ClientCampus.GetCharactersInClassrooms(state) : [];

    public int TotalBuildingLevel(CampusData? overrideData = null) => (overrideData ?? State) is { } state ? ClientCampus.TotalBuildingLevel(state, campus) : 0;

    /// <summary>The next rewards, by the level that earns them. All that are earned are among them, since they are collected together.</summary>
    public List<(int Level, string Package)> NextCampusMilestonePayouts()
    {
        var level = TotalBuildingLevel();
        // Relies on milestones in rising order, as TakeWhile stops at the first that fails. With
        // 10 paid, milestones at 20, 30, 40, 50 and 60 and a total level of 55, it takes the first
        // three and then 50, which is earned too. At level 25 it takes just 20, 30 and 40.
        return [.. campus.CampusFacilityLevelMilestones.Where(x => x.Key > lastMilestonePayoutLevel).TakeWhile((x, i) => i < MilestonesShown || x.Key <= level)
            .Select(static x => (x.Key, x.Value))];
    }

    /// <summary>1 and more when it can be claimed, and 0 when there is none left.</summary>
    public float ProgressToNextMilestonePayout(CampusData? overrideData = null)
    {
        // The last paid level is never below 0, so a found milestone is at least 1 and 0 can only
        // mean that none is left. It also keeps the divisor above 0. From 20 paid to 30 next, a
        // total of 25 gives 0.5 and 32 gives 1.2.
        var next = campus.CampusFacilityLevelMilestones.Keys.FirstOrDefault(x => x > lastMilestonePayoutLevel);
        return next == 0 ? 0 : (float)(TotalBuildingLevel(overrideData) - lastMilestonePayoutLevel) / (next - lastMilestonePayoutLevel);
    }

    public float GetCampusStatBonus(CampusData? overrideData = null) => ClientCampus.StatBonus(overrideData ?? State, campus);
}
