/*
 * Checks the name of a war against the configured shards and clusters, returning quietly on a
 * match and throwing otherwise. A name that is no cluster's must be a shard's number; a cluster's
 * name is split into cluster, league and index, checked in that order.
 */
using System.Globalization;

namespace Duskmere;

public static partial class WarConstants
{
    /// <summary>Throws unless the name is that of a war which these shards and clusters fight.</summary>
    public static void ValidateWarInstance(
        string instance,
        Dictionary<int, ShardConfig> shards,
        Dictionary<string, ClusterConfig> clusters)
    {
        if (!ClusterUtility.IsCluster(instance))
        {
            // NumberStyles.None admits digits only, so "-3" or " 3" is refused before the lookup.
            var isShard = int.TryParse(instance, NumberStyles.None, CultureInfo.InvariantCulture, out var shard);
            if (!isShard || !shards.ContainsKey(shard)) throw new ArgumentException("Invalid shard instance:" + instance);
            return;
        }

        if (instance.Split('-') is not [var clusterName, var league, var number])
            throw new ArgumentException("Invalid server instance:" + instance);
        if (!clusters.TryGetValue(clusterName, out var cluster))
            throw new ArgumentException("Invalid cluster instance:" + instance);

        // The league picks which count caps the index: if NumCGW2 is 4, HERO_GROUP accepts 1 to 4,
        // and a count of 0 refuses every index.
        var leagues = league switch
        {
            LEGEND_GROUP => cluster.NumCGW1,
            HERO_GROUP => cluster.NumCGW2,
            VETERAN_GROUP => cluster.NumCGW3,
            _ => throw new ArgumentException("Invalid cluster league:" + instance),
        };

        var index = int.Parse(number, CultureInfo.InvariantCulture);
        if (index < 1) throw new ArgumentException("Bad league index:" + instance);
        if (index > leagues) throw new ArgumentException("Invalid league index:" + instance);
    }
}
