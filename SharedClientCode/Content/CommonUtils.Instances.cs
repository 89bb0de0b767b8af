namespace Duskmere;

public static partial class CommonUtils
{
    /// <summary>Hours from UTC to the clock of a shard or cluster.</summary>
    public static int TimeOffsetForInstance(
        string instance,
        Dictionary<string, ShardConfig> shards,
        Dictionary<string, ClusterConfig> clusters) =>
        ClusterUtility.IsCluster(instance) ? clusters[instance].DailyActivityTimeOffset : shards[instance].DailyActivityTimeOffset;
}
