namespace Duskmere;

public static partial class Tables
{
    public const int EVENT_STAM_FLOOR_COST = 10;

    /// <summary>Floors that can be challenged at once.</summary>
    public const int EVENT_MOST_FLOORS = 5;

    public const int EVENT_FIRST_POINTS = 100;
    public const int EVENT_POINTS_PER_FLOOR = 20;

    /// <summary>What a won floor earns.</summary>
    public static int EventPoints(long floor) => EVENT_FIRST_POINTS + (int)Math.Min(floor, 10_000) * EVENT_POINTS_PER_FLOOR;

    /// <summary>What a look around the floor that was reached earns: more than it did at first, as it costs more stamina.</summary>
    public static int EventVisitPoints(long floor) => 2 * EventPoints(floor);

    /// <summary>Stamina for a challenge of so many floors; with none, for a look around the floor that was reached.</summary>
    public static int EventStaminaCost(int floors) => floors == 0 ? EVENT_STAM_INVESTIGATE_COST : floors * EVENT_STAM_FLOOR_COST;

    /// <summary>Investigations that can still be bought with stones today.</summary>
    public static int InvestigateRefillsLeft(int boughtToday, int vipLevel) =>
        MainTowerInvestigateVIPReqs.Skip(boughtToday).TakeWhile(x => x <= vipLevel).Count();

    public static long InvestigateRefillStonesCost(int times, int boughtToday) =>
        MainTowerInvestigateStonesCosts.Skip(boughtToday).Take(times).Sum(static x => (long)x);
}
