namespace Duskmere;

public static partial class Tables
{
    /// <summary>Stones for the next fast-forward, by those already bought today.</summary>
    public static readonly int[] CampusFastForwardStonesCosts =
    [
        0, 30, 50, 50, 90, 90, 90, 90, 120, 120,
        120, 150, 150, 150, 150, 150, 150, 150, 150, 150,
        150, 150, 150, 150, 150, 150, 150,
    ];

    /// <summary>Loyalty level that each fast-forward needs.</summary>
    public static readonly int[] CampusFastForwardVIPReqs =
    [
        0, 0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7, 8, 8, 9, 9, 10, 10, 11, 11, 12, 12,
    ];

    public static readonly int[] MainTowerInvestigateStonesCosts =
    [
        50, 100, 100, 150, 150, 200, 200, 200, 200, 200, 200, 200, 200, 200,
    ];

    public static readonly int[] MainTowerInvestigateVIPReqs =
    [
        0, 1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12,
    ];

    /// <summary>Stones for the next refill, by those already bought.</summary>
    public static readonly int[] ArenaRefillStoneCosts = [20, 20, 50, 50, 50, 100];

    public static readonly int[] ClusterArenaRefillStoneCosts = [40, 80, 120, 160, 200];

    /// <summary>What a loyalty level adds to gold and experience.</summary>
    public static readonly float[] FastForwardGoldXPBonusForVIPLevel = [0, 0, 0, 0.05f, 0.08f, 0.12f, 0.16f, 0.2f, 0.25f, 0.3f, 0.4f, 0.5f, 0.6f];

    public static readonly int[] InvestigationPurchasableForVIPLevel = [1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14];

    public static readonly int[] CampPurchasable2HourFastForwardsForVIPLevel = [2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22, 24, 26];

    public static readonly int[] GoldPurchasableCountForVIPLevel = [3, 6, 9, 12, 15, 18, 22, 26, 30, 35, 40, 45, 50];

    /// <summary>Trophies for the first twenty places.</summary>
    public static readonly int[] ClusterArenaDailyRewards =
    [
        1000, 750, 700, 650, 600, 550, 500, 480, 460, 440,
        420, 400, 380, 360, 340, 330, 320, 310, 300, 290,
    ];

    /// <summary>On top of these on Mondays.</summary>
    public static readonly int[] ClusterArenaSeasonRewards =
    [
        5000, 3750, 3500, 3250, 3000, 2750, 2500, 2400, 2300, 2200,
        2100, 2000, 1900, 1800, 1700, 1650, 1600, 1550, 1500, 1450,
    ];
}
