/*
 * Simulates a skipped stretch of time in steps, spending between them so that each step runs on
 * the campus the last one left behind. CalculateFastForwardPayout drives it: AdvanceTime yields a
 * payout, which joins both the result and the funds, and SpendCapital and SpendInspiration then
 * draw on those funds. Both keep a list of options sorted by price, buy the first, estimate its
 * next price and put it back through Insert while the funds reach that. Campus data and funds are
 * changed in place and carried from step to step. The two remainder methods stand apart and only
 * scale numbers from a payout.
 */
using Brindle.Battle;

namespace Duskmere;

/// <summary>A time skip. Between its steps, the campus spends its capital as a player would, the cheapest upgrades first.</summary>
public sealed partial class ClientCampus
{
    /// <summary>
    /// By how much levels grow dearer, in a time skip's own estimate. What the player pays has another constant and another formula
    /// (<see cref="CampusUtils.FormattedUpgradeCostStringToCost"/>); neither is a mistake in the other.
    /// </summary>
    private const float LevelShare = 24.158857f;

    /// <param name="cDataToUse">A copy: the skip builds on it. So are the amounts.</param>
    /// <param name="times">Minutes of each step.</param>
    public static CampusTimePayout CalculateFastForwardPayout(
        Campus campus, CampusData cDataToUse, long conquestLevel, Dictionary<string, MonsterInstance> mobsInClassroom,
        List<MonsterInstance> ffMobInstances, bool usingGems,
        float[] capitalOnHand, int capitalIndex, float[] inspirationOnHand, int inspirationIndex, List<int> times, DayOfWeek dayOfWeek, int vipLevel)
    {
        // One dictionary serves the whole skip, so whatever AdvanceTime keeps in it is still there
        // for the later steps.
        Dictionary<string, Dictionary<int, Dictionary<int, float>>> productions = [];
        var result = new CampusTimePayout();
        // The present capital is spent first.
        times = [0, .. times];
        // Times of [60, 30] run as [0, 60, 30]: spend, advance an hour, add the yield and spend,
        // advance half an hour, stop.
        for (var i = 0; i < times.Count; i++)
        {
            if (times[i] > 0)
            {
                var seconds = times[i] * 60L;
                var step = AdvanceTime(
                    seconds, 0, conquestLevel, cDataToUse, campus, mobsInClassroom, ffMobInstances, true, usingGems,
                    new() { [dayOfWeek] = seconds }, vipLevel, productions);
                // Copied before the step goes into the result, so that the funds below grow by
                // this step's own amounts.
                var (capital, inspiration) = (step.Capital!.ToArray(), step.Inspiration!.ToArray());
                result.AddPayout(step);
                // The last yield counts in the result but is not spent, as no later step would run
                // on what it buys.
                if (i == times.Count - 1)
                    break;
                // Yield and funds may have different indices. The index of the sum comes back and
                // must be the one that later spending uses.
                AddToCapitalInspiration(capitalOnHand, capitalIndex, capital, step.CapitalIndex, out capitalIndex);
                AddToCapitalInspiration(inspirationOnHand, inspirationIndex, inspiration, step.InspirationIndex, out inspirationIndex);
            }
            SpendCapital(campus, cDataToUse, conquestLevel, capitalOnHand, capitalIndex);
            SpendInspiration(campus, cDataToUse, inspirationOnHand, inspirationIndex);
        }
        return result;
    }

    /// <summary>The number of an item if the skip pays for more time than was computed.</summary>
    public static (int Count, float Remainder) CalculateFastForwardImproveItemIntAndRemainder(
        PackagePayout package, float existingRemainder, float clonedRemainder, float multiplier, ImproveItemName item) =>
        Scale(package.ImproveItems?.GetValueOrDefault(item) ?? 0, existingRemainder, clonedRemainder, multiplier);

    /// <summary>
    /// A ticket that the package lacks, or a package without tickets, counts as 0 and so takes the
    /// first branch of Scale.
    /// </summary>
    public static (int Count, float Remainder) CalculateFastForwardTicketIntAndRemainder(
        PackagePayout package, float existingRemainder, float clonedRemainder, float multiplier, string ticket) =>
        Scale(package.Tickets?.GetValueOrDefault(ticket) ?? 0, existingRemainder, clonedRemainder, multiplier);

    private static (int Count, float Remainder) Scale(int count, float existingRemainder, float clonedRemainder, float multiplier)
    {
        // Without a whole item, only the growth of the remainder is scaled, not what was there
        // before. From 0.2 to 0.5 with a multiplier of 2 gives 0.3 * 2 + 0.2 = 0.8, so still no
        // item and a remainder of 0.8.
        if (count == 0)
            return CommonUtils.GetIntAndRemainder((clonedRemainder - existingRemainder) * multiplier + existingRemainder);
        var (whole, remainder) = CommonUtils.GetIntAndRemainder(clonedRemainder * multiplier);
        return ((int)((count + whole) * multiplier), remainder);
    }

    private static void SpendCapital(Campus campus, CampusData data, long conquestLevel, float[] onHand, int onHandIndex)
    {
        List<(float Amount, int Index, string Name)> options = [];
        foreach (var name in campus.Classrooms.Keys.Concat(campus.Playrooms.Keys).Concat(campus.Objects.Keys))
        {
            // A built one is listed only if its next level is allowed and affordable now. An
            // unbuilt one is listed at any price, and the loop below finds out whether the funds
            // reach.
            if (CanUpgrade(onHand, onHandIndex, conquestLevel, name, data, campus, out var cost))
                options.Add((cost.Amount, cost.Index, name));
            else if (!data.ContainsBuilt(name) && campus.TryGetBuilding(name, out var unbuilt))
                options.Add((BuildCost(unbuilt).Amount, BuildCost(unbuilt).Index, name));
        }
        // What has no positive price is not bought here, a building that costs nothing included.
        options.RemoveAll(x => x.Amount <= 0);
        options.Sort(SpendOptionComparer.Instance);

        while (options.Count > 0)
        {
            var (amount, index, name) = options[0];
            options.RemoveAt(0);
            // Earlier purchases may have used up the funds since this was listed. It is dropped
            // for good, because funds only shrink in this loop.
            if (!CanAfford(onHand, onHandIndex, (amount, index)))
                continue;

            campus.TryGetBuilding(name, out var building);
            var (offset, before, levels) = (building!.LevelOffset, 0, 1);
            if (data.TryGetBuilt(name, out var built))
            {
                before = built.Level;
                // The rule check reads the level from the data, so this has to run before the
                // level is raised.
                levels = LevelsAtOnce(amount, index, before + offset,
                    levels => MeetsRequirementsToLevelBy(conquestLevel, name, data, campus, levels), onHand, onHandIndex);
                built.Level += levels;
            }
            else
            {
                built = Build(name, data, campus);
            }
            SpendCapitalInspiration(onHand, amount, index, onHandIndex);
            // The first level is paid above, so this charges the other levels - 1. From level 5
            // with offset 0 and 10 levels it runs from 5 to 13, nine payments and ten in all. For
            // one level or a new building it doesn't run.
            for (var level = before + offset; level < before + offset + levels - 1; level++)
            {
                amount = amount / (level / LevelShare * 0.1f + 1) * 1.1f * ((level + 1) * LevelShare * 0.1f + 1);
                (amount, index) = Carry(amount, index);
                SpendCapitalInspiration(onHand, amount, index, onHandIndex);
            }

            // The level is already raised here, and amount is the last price paid, from which the
            // next one is estimated.
            var next = built.Level + offset;
            amount = (next * LevelShare * 0.1f + 1) * (amount / ((next - 1) / LevelShare * 0.1f + 1) * 1.1f);
            if (amount >= MAX_PER_INDEX)
                (amount, index) = (amount / 1000, index + 1);
            // Only this check keeps a building at its cap off the list: a purchase of one level is
            // not checked against the rules again.
            if (CanAfford(onHand, onHandIndex, (amount, index))
                && built.Level < CampusUtils.GetOffsetBuildingLevelCap(conquestLevel, building) && built.Level < CampusUtils.BUILDING_MAX_LEVEL)
                Insert(options, (amount, index, name));
        }
    }

    private static void SpendInspiration(Campus campus, CampusData data, float[] onHand, int onHandIndex)
    {
        List<(float Amount, int Index, string Name)> options = [];
        foreach (var (name, report) in data.Reports ?? [])
        {
            // LevelUpReportCost throws for an unknown report and for one at its highest level, so
            // both are passed over first.
            if (!campus.Reports.ContainsKey(name) || report.Level >= CampusUtils.REPORT_MAX_LEVEL)
                continue;
            var cost = LevelUpReportCost(name, data, campus);
            // What costs nothing would be written for ever.
            if (cost.Amount > 0 && CanAfford(onHand, onHandIndex, cost))
                options.Add((cost.Amount, cost.Index, name));
        }
        options.Sort(SpendOptionComparer.Instance);

        while (options.Count > 0)
        {
            var (amount, index, name) = options[0];
            options.RemoveAt(0);
            SpendCapitalInspiration(onHand, amount, index, onHandIndex);
            data.Reports![name].Level++;
            // The next price is estimated as ten times the last instead of asking
            // LevelUpReportCost again.
            amount *= 10;
            if (amount > MAX_PER_INDEX)
                (amount, index) = (amount / 1000, index + 1);
            if (CanAfford(onHand, onHandIndex, (amount, index)))
                Insert(options, (amount, index, name));
        }
    }

    /// <summary>How many levels of a building one payment buys: 100 or 10 where the funds last and the rules allow it.</summary>
    /// <param name="level">The building's level as shown.</param>
    public static int LevelsAtOnce(float amount, int index, int level, Func<int, bool> isAllowed, float[] onHand, int onHandIndex)
    {
        if (CanAffordTimes(100, 160000) && isAllowed(100))
            return 100;
        // One level is the fallback and isn't checked, neither for funds nor for rules. The caller
        // must have done both.
        return CanAffordTimes(10, 16) && isAllowed(10) ? 10 : 1;

        // The estimate is a multiple of the present price, cut to a whole number. For 10 levels
        // from level 5 it is (15 / 24.158857 * 0.1 + 1) * 16, about 16.99, so the funds must hold
        // 16 times the price.
        bool CanAffordTimes(int levels, int growth) =>
            CanAfford(onHand, onHandIndex, MultiplyCost(amount, index, (int)(((level + levels) / 24.158857 * 0.1 + 1) * growth)));
    }

    /// <summary>
    /// Returns the very object it stores, so the caller can go on reading its level. An entry of
    /// the same name would be replaced; SpendCapital calls this only where there is none.
    /// </summary>
    private static CampusBuildingData Build(string name, CampusData data, Campus campus)
    {
        if (campus.IsClassroom(name))
            return (data.Classrooms ??= [])[name] = new() { Name = name, Level = 1 };
        // Whatever is neither classroom nor playroom goes to the objects. A missing dictionary is
        // created and kept in the data.
        var buildings = campus.IsPlayroom(name) ? data.Playrooms ??= [] : data.Objects ??= [];
        return buildings[name] = new() { Name = name, Level = 1 };
    }

    private static (float Amount, int Index) Carry(float amount, int index)
    {
        if (amount < MAX_PER_INDEX)
            return (amount, index);
        // One index more stands for a factor of 1000. Beyond the last index, the price stays at
        // the most expensive one.
        return index + 1 > CampusUtils.MAX_BUILDING_UPGRADE_COST_LETTER_INDEX ? CampusUtils.MostExpensive : (amount / 1000, index + 1);
    }

    /// <summary>
    /// The list must already be sorted by the same comparer. Without an equal entry, BinarySearch
    /// returns the complement of the place to insert at: -3 means place 2.
    /// </summary>
    private static void Insert(List<(float Amount, int Index, string Name)> options, (float Amount, int Index, string Name) option)
    {
        var place = options.BinarySearch(option, SpendOptionComparer.Instance);
        options.Insert(place < 0 ? ~place : place, option);
    }
}
