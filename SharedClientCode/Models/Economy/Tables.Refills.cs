/*
 * Tells what a loyalty level lets a player buy and what the next purchases cost in stones. The
 * perk lookups use the level as a direct index into tables of 13 entries, so a level outside 0 to
 * 12 throws. The cost methods start at the count already bought and add up the next prices.
 */
namespace Duskmere;

public static partial class Tables
{
    public static int VIPPerks_GoldPurchasable(int vipLevel) => GoldPurchasableCountForVIPLevel[vipLevel];

    public static int VIPPerks_CampPurchasable2HourFastForwards(int vipLevel) => CampPurchasable2HourFastForwardsForVIPLevel[vipLevel];

    public static int VIPPerks_InvestigationPurchasable(int vipLevel) => InvestigationPurchasableForVIPLevel[vipLevel];

    public static float VIPPerks_PlayerExpAndGoldBoost(int vipLevel) => FastForwardGoldXPBonusForVIPLevel[vipLevel];

    /// <summary>
    /// Counts entries up to the first that asks for more, which relies on the table ascending:
    /// level 3 gives 9.
    /// </summary>
    public static int AllowedFastForwardStoneUsages(int vipLevel) => CampusFastForwardVIPReqs.TakeWhile(needed => needed <= vipLevel).Count();

    /// <summary>Nothing is for sale past the end of the table.</summary>
    public static int FastForwardStonesCost(int times, int existingUsages) =>
        CampusFastForwardStonesCosts.Skip(existingUsages).Take(times).Sum();

    public static int ArenaRefillStonesCost(int times, int existingUsages) => RefillCost(ArenaRefillStoneCosts, times, existingUsages);

    public static int ClusterArenaRefillStonesCost(int times, int existingUsages) =>
        RefillCost(ClusterArenaRefillStoneCosts, times, existingUsages);

    /// <summary>Past the end of the table, the last price stays.</summary>
    private static int RefillCost(int[] prices, int times, int existingUsages)
    {
        var cost = 0;
        // With 4 arena refills bought, 3 more cost 50 + 100 + 100 = 250. An overflow throws
        // instead of wrapping around to a wrong price.
        for (var i = 0; i < times; i++) cost = checked(cost + prices[Math.Min(existingUsages + i, prices.Length - 1)]);
        return cost;
    }
}
