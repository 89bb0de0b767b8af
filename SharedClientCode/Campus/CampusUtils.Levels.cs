namespace Duskmere;

/// <summary>What the tower's floor allows and brings.</summary>
public static partial class CampusUtils
{
    /// <summary>Both values are per hour.</summary>
    private const double SecondsPerHour = 3600;

    public static readonly float[] XPProductionPerSecond = PerSecond(
        (0, 1015), (1, 3015), (2, 3237), (3, 7126), (10, 9311), (26, 17844), (27, 29505), (50, 59971), (57, 62111),
        (84, 319636), (100, 795159), (129, 2726715), (150, 7191778), (199, 33754057));

    public static readonly float[] GoldProductionPerSecond = PerSecond(
        (0, 3084), (1, 3360), (2, 4112), (3, 7524), (10, 9984), (26, 19620), (27, 29682), (50, 49764), (57, 84708),
        (84, 212160), (100, 212160), (129, 345280), (150, 397696), (199, 638560));

    public static readonly int[] BuildingLevelCap =
        Lines((0, 5), (1, 7), (2, 10), (28, 140), (29, 150), (34, 275), (37, 425), (45, 1025), (198, 19844), (199, 20000));

    public static float XPProduction(long conquestLevel) => XPProductionPerSecond[Row(conquestLevel)];

    public static float GoldProduction(long conquestLevel) => GoldProductionPerSecond[Row(conquestLevel)];

    public static int GetBuildingLevelCap(long conquestLevel) => BuildingLevelCap[Row(conquestLevel)];

    public static int GetOffsetBuildingLevelCap(long conquestLevel, CampusBuilding building) => GetBuildingLevelCap(conquestLevel) - building.LevelOffset;

    /// <summary>Before that, every classroom has room for one character.</summary>
    public static bool HasManySeats(long conquestLevel) => conquestLevel >= MANY_SEATS_FLOOR;

    public static int AccessoryTier(long conquestLevel) => (int)conquestLevel / 4;

    public static float HistoryLightPerSecond(long conquestLevel) => conquestLevel switch
    {
        <= 78 => 1 / 35100f,
        <= 98 => 1 / 21960f,
        <= 118 => 1 / 20550f,
        <= 158 => 1 / 16020f,
        _ => 1 / 13080f,
    };

    public static float ArcaneLightPerSecond(long conquestLevel) => conquestLevel switch
    {
        <= 75 => 1 / 9f,
        <= 118 => 2 / 15f,
        <= 138 => 1 / 6f,
        <= 158 => 2 / 11f,
        _ => 0.2f,
    };

    public static float ArcadeTicketsPerSecond(long conquestLevel) => 1 / 5100f;

    public static float PeculiarityPerSecond(long conquestLevel) => conquestLevel <= 39 ? 0 : 1 / 7140f;

    public static float ExpGemsPerSecond(long conquestLevel) => conquestLevel switch
    {
        <= 38 => 1 / 108f,
        <= 48 => 5 / 432f,
        <= 58 => 1 / 72f,
        <= 68 => 5 / 216f,
        <= 99 => 1 / 36f,
        <= 128 => 5 / 108f,
        <= 138 => 1 / 18f,
        <= 168 => 5 / 81f,
        _ => 5 / 72f,
    };

    public static float XPBoosterForDay(DayOfWeek dayOfWeek, bool isFastForward) => dayOfWeek switch
    {
        DayOfWeek.Sunday or DayOfWeek.Thursday => 2.5f,
        DayOfWeek.Monday or DayOfWeek.Friday => 1.5f,
        DayOfWeek.Wednesday or DayOfWeek.Saturday when isFastForward => 2,
        _ => 1,
    };

    public static float GoldBoosterForDay(DayOfWeek dayOfWeek, bool isFastForward) => dayOfWeek switch
    {
        DayOfWeek.Tuesday or DayOfWeek.Friday => 2,
        DayOfWeek.Wednesday or DayOfWeek.Saturday when isFastForward => 2,
        _ => 1,
    };

    public static float ArcaneLightBoosterForDay(DayOfWeek dayOfWeek) => dayOfWeek is DayOfWeek.Sunday or DayOfWeek.Monday or DayOfWeek.Thursday ? 2 : 1;

    public static int MaxFFTicketsForDay(DayOfWeek dayOfWeek) => dayOfWeek is DayOfWeek.Tuesday or DayOfWeek.Saturday ? 10 : 5;

    public static float XPBooster(DayOfWeek dayOfWeek, bool isFastForward, int vipLevel) =>
        XPBoosterForDay(dayOfWeek, isFastForward) + LoyaltyBonus(isFastForward, vipLevel);

    public static float GoldBooster(DayOfWeek dayOfWeek, bool isFastForward, int vipLevel) =>
        GoldBoosterForDay(dayOfWeek, isFastForward) + LoyaltyBonus(isFastForward, vipLevel);

    private static float LoyaltyBonus(bool isFastForward, int vipLevel) => isFastForward ? Tables.FastForwardGoldXPBonusForVIPLevel[vipLevel] : 0;

    private static int Row(long conquestLevel) => (int)Math.Min(conquestLevel, BuildingLevelCap.Length - 1);

    private static float[] PerSecond(params (int Level, int PerHour)[] points) => Array.ConvertAll(Lines(points), x => (float)(x / SecondsPerHour));

    /// <summary>Straight lines between the points, one value for each level.</summary>
    private static int[] Lines(params (int Level, int Value)[] points)
    {
        var values = new int[points[^1].Level + 1];
        for (var i = 1; i < points.Length; i++)
        {
            var (from, to) = (points[i - 1], points[i]);
            for (var level = from.Level; level <= to.Level; level++)
                values[level] = from.Value + (int)((long)(to.Value - from.Value) * (level - from.Level) / (to.Level - from.Level));
        }
        return values;
    }
}
