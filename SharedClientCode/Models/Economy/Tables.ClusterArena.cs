namespace Duskmere;

public static partial class Tables
{
    private static readonly int[] clusterTierScores = [0, 1, 550, 900, 1200, 1500, 1700];

    /// <summary>Trophies per day and per season for places beyond the twentieth, by the last place that gets them.</summary>
    private static readonly (int LastPlace, int Daily, int Season)[] clusterArenaBands =
    [
        (25, 270, 1350),
        (30, 250, 1250),
        (40, 230, 1150),
        (50, 210, 1050),
        (70, 190, 950),
        (100, 170, 850),
        (130, 150, 750),
        (160, 130, 650),
        (200, 110, 550),
        (250, 100, 500),
        (300, 90, 450),
        (400, 80, 400),
        (500, 70, 351),
        (int.MaxValue, 60, 300),
    ];

    public static int HighestClusterTier => clusterTierScores.Length - 1;

    /// <summary>1 to 6, or 0 without a score.</summary>
    public static int ClusterArenaTier(int score)
    {
        var tier = HighestClusterTier;
        while (tier > 0 && score < clusterTierScores[tier]) tier--;
        return tier;
    }

    /// <summary>Score at which a tier begins.</summary>
    public static int ClusterArenaTierScore(int tier) => tier >= 1 && tier <= HighestClusterTier ? clusterTierScores[tier] : 0;

    public static float ProgressToNextClusterTier(int score)
    {
        var tier = ClusterArenaTier(score);
        if (tier == HighestClusterTier) return 1f;

        var start = ClusterArenaTierScore(tier);
        return (float)(score - start) / (ClusterArenaTierScore(tier + 1) - start);
    }

    /// <summary>Trophies for a place, counted from 1. Mondays pay for the season too.</summary>
    public static int ClusterArenaReward(int place, DayOfWeek day)
    {
        var (daily, season) = place <= ClusterArenaDailyRewards.Length
            ? (ClusterArenaDailyRewards[place - 1], ClusterArenaSeasonRewards[place - 1])
            : BandOf(place);
        return day == DayOfWeek.Monday ? daily + season : daily;
    }

    private static (int Daily, int Season) BandOf(int place)
    {
        var band = Array.Find(clusterArenaBands, band => place <= band.LastPlace);
        return (band.Daily, band.Season);
    }
}
