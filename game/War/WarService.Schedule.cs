using System.Globalization;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class WarService
{
    private const int SecondsPerHour = 3600;

    public long Now => timeService.NowUTX;
    public bool IsWarOpen => timeService.NowUTX >= WarEntryCountdownUtx;
    public long WarEntryCountdownUtx => jsonInvalidationService.ClientConfig.ClientVersionUTX;

    /// <summary>The player's shard fights together with others.</summary>
    public bool IsClusterWarAvailable => !string.IsNullOrEmpty(player.Cluster);

    public long ClusterWarEntryCountdownUtx => Cluster?.ClusterWarStart ?? 0;
    public bool IsClusterWarOpen => IsClusterWarAvailable && timeService.NowUTX >= ClusterWarEntryCountdownUtx;

    /// <summary>When the houses of the cluster are dealt out anew; 0 where there is no such time.</summary>
    public long ClusterNextRefreshUtx => ClusterSchedule is { Count: > 0 } schedule
        ? schedule[ClusterPeriod < 0 ? 0 : (ClusterPeriod + 1) % schedule.Count].StartUTX - ClusterOffset
        : 0;

    /// <summary>By the cluster's clock.</summary>
    private long ClosestClusterStart => ClusterSchedule is { Count: > 0 } schedule ? schedule[Math.Max(ClusterPeriod, 0)].StartUTX : 0;

    private ClusterConfig? Cluster => player.Cluster is { Length: > 0 } cluster ? clusterService.GetClusterConfig(cluster) : null;
    private List<WarSchedule>? ClusterSchedule => IsClusterWarAvailable ? jsonInvalidationService.ClientConfig.ClusterWarSchedule : null;
    private long ClusterOffset => (Cluster?.DailyActivityTimeOffset ?? 0) * SecondsPerHour;
    private int ClusterPeriod => GetClusterScheduleIndexAt(timeService.NowUTX + ClusterOffset, ClusterSchedule);

    /// <summary>Each period lasts until the next one begins, the last until the first: so that one is never found.</summary>
    public static int GetClusterScheduleIndexAt(long time, List<WarSchedule>? schedule) =>
        schedule is null ? -1 : Enumerable.Range(0, schedule.Count).FirstOrDefault(x => schedule[x].StartUTX <= time && time < schedule[(x + 1) % schedule.Count].StartUTX, -1);

    /// <param name="instance">The war between servers has days of its own.</param>
    public WarSchedule? GetWarSchedule(int map, string? instance = null)
    {
        var config = jsonInvalidationService.ClientConfig;
        return (instance is not null && ClusterUtility.IsCluster(instance) ? config.ClusterWarSchedule : config.WarSchedule)?.ElementAtOrDefault(map);
    }

    /// <param name="instance">Nothing for any war.</param>
    public bool ClusterWarCanParticipate(ClusterWarList? list, string? instance = null) =>
        ClusterWarInstanceForGid(list, house.Gid) is { } own && (instance is null || own == instance);

    public static string? ClusterWarInstanceForGid(ClusterWarList? list, string? gid) =>
        gid is null ? null : list?.MemberData?.FirstOrDefault(x => x.Value.Exists(member => member.Gid == gid)).Key;

    /// <summary>Among all houses of the cluster, from 1; 0 where nobody knows it.</summary>
    public static int ClusterRankOf(ClusterWarList? list, string? gid) =>
        list?.MemberData?.Values.SelectMany(static x => x).FirstOrDefault(x => x.Gid == gid)?.Rank ?? list?.UnqualifiedGuildRank ?? 0;

    /// <summary>When the war on this map of the player's shard began, or will.</summary>
    public long StartOfWar(int map) => GetWarSchedule(map) is { } schedule ? schedule.StartUTX - shardService.GetShardConfig(player.Shard).DeclareTimeOffset * SecondsPerHour : 0;

    /// <summary>A new period makes every group worth a look again.</summary>
    public bool HasSeenCurrentWarBracket(string instance) =>
        ClusterWarEntryCountdownUtx > 0 && playerSave.Data?.CW_Bracket?.GetValueOrDefault(ShardInstance) == BracketMark(instance);

    public void SetViewedWarBracket(string instance)
    {
        if (ClusterWarEntryCountdownUtx == 0 || playerSave.Data is not { } save)
            return;
        (save.CW_Bracket ??= [])[ShardInstance] = BracketMark(instance);
        playerSave.WriteAsync().Forget();
    }

    private string BracketMark(string instance) => string.Create(CultureInfo.InvariantCulture, $"{instance}/{(ClusterPeriod < 0 ? 0 : ClosestClusterStart)}");
}
