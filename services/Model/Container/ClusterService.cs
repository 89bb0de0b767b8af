/*
 * Loads the cluster file at the start and answers which shards belong together, by cluster name or
 * by shard number. A shard number is first turned into its cluster by ClusterForShard, and the
 * shard list of that cluster is then turned into names by ShardService. Lookups throw until the
 * file is loaded.
 */
using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Clusters: shards that play together.</summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed class ClusterService(JsonInvalidationService jsonInvalidationService, ShardService shardService) : IGameEntryPointInitializerAsync
{
    private const string File = "Clusters.json";

    /// <summary>
    /// Keeps the order of insertion, which decides the result of ClusterForShard when several
    /// clusters list the same shard.
    /// </summary>
    private OrderedDictionary<string, ClusterConfig>? clusterConfig;

    private OrderedDictionary<string, ClusterConfig> Clusters => clusterConfig ?? throw new InvalidOperationException($"{File} is not loaded yet.");

    public async Task InitializeOnEntryAsync(CancellationToken cancel) =>
        clusterConfig = await jsonInvalidationService.GetValidatedJson<OrderedDictionary<string, ClusterConfig>>(File)
            ?? throw new IOException($"Failed to fetch {File}");

    /// <exception cref="KeyNotFoundException">There is no such cluster.</exception>
    public ClusterConfig GetClusterConfig(string cluster) => Clusters[cluster];

    /// <summary>The names of its shards.</summary>
    public List<string> AllShardsInCluster(string cluster) => [.. (Clusters[cluster].ShardList ?? []).Select(shardService.ShardName)];

    /// <summary>Those that play with this shard; none when it plays alone.</summary>
    public List<string> AllShardsInCluster(int shard) => ClusterForShard(shard) is { } cluster ? AllShardsInCluster(cluster) : [];

    /// <summary>
    /// Goes through the clusters in order and returns the first match: with A holding 1 and 2, and
    /// B holding 2 and 3, shard 2 gives A. A cluster without a shard list matches nothing.
    /// </summary>
    public string? ClusterForShard(int shard)
    {
        foreach (var (cluster, config) in Clusters)
        {
            if (config.ShardList?.Contains(shard) == true)
                return cluster;
        }
        return null;
    }
}
