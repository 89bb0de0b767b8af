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

    /// <summary>True if the player's shard belongs to a cluster.</summary>
    public bool IsClusterWarAvailable => !string.IsNullOrEmpty(player.Cluster);

    public long ClusterWarEntryCountdownUtx => Cluster?.ClusterWarStart ?? 0;
    public bool IsClusterWarOpen => IsClusterWarAvailable && timeService.NowUTX >= ClusterWarEntryCountdownUtx;

    /// <summary>When the groups of the cluster are drawn again; 0 without a schedule.</summary>
    public long ClusterNextRefreshUtx => ClusterSchedule is { Count: > 0 } schedule
        ? schedule[ClusterPeriod < 0 ? 0 : (ClusterPeriod + 1) % schedule.Count].StartUTX - ClusterOffset
        : 0;

    /// <summary>In the cluster's local time.</summary>
    private long ClosestClusterStart => ClusterSchedule is { Count: > 0 } schedule ? schedule[Math.Max(ClusterPeriod, 0)].StartUTX : 0;

    private ClusterConfig? Cluster => player.Cluster is { Length: > 0 } cluster ? clusterService.GetClusterConfig(cluster) : null;
    private List<WarSchedule>? ClusterSchedule => IsClusterWarAvailable ? jsonInvalidationService.ClientConfig.ClusterWarSchedule : null;
    private long ClusterOffset => (Cluster?.DailyActivityTimeOffset ?? 0) * SecondsPerHour;
    private int ClusterPeriod => GetClusterScheduleIndexAt(timeService.NowUTX + ClusterOffset, ClusterSchedule);

    /// <summary>Index of the running period. Each lasts until the next one starts; the last is compared with the first, so it is never found.</summary>
    public static int GetClusterScheduleIndexAt(long time, List<WarSchedule>? schedule) =>
        schedule is null ? -1 : Enumerable.Range(0, schedule.Count).FirstOrDefault(x => schedule[x].StartUTX <= time && time < schedule[(x + 1) % schedule.Count].StartUTX, -1);

    /// <param name="instance">A war between servers has a schedule of its own.</param>
    public WarSchedule? GetWarSchedule(int map, string? instance = null)
    {
        var config = jsonInvalidationService.ClientConfig;
        return (instance is not null && ClusterUtility.IsCluster(instance) ? config.ClusterWarSchedule : config.WarSchedule)?.ElementAtOrDefault(map);
    }

    /// <param name="instance">Null asks about any war.</param>
    public bool ClusterWarCanParticipate(ClusterWarList? list, string? instance = null) =>
        ClusterWarInstanceForGid(list, house.Gid) is { } own && (instance is null || own == instance);

    public static string? ClusterWarInstanceForGid(ClusterWarList? list, string? gid) =>
        gid is null ? null : list?.MemberData?.FirstOrDefault(x => x.Value.Exists(member => member.Gid == gid)).Key;

    /// <summary>The house's rank in the whole cluster, from 1; 0 if unknown.</summary>
    public static int ClusterRankOf(ClusterWarList? list, string? gid) =>
        list?.MemberData?.Values.SelectMany(static x => x).FirstOrDefault(x => x.Gid == gid)?.Rank ?? list?.UnqualifiedGuildRank ?? 0;

    /// <summary>Start of the shard's war on this map, past or future.</summary>
    public long StartOfWar(int map)
    {
        if (jsonInvalidationService.ClientConfig.WarSchedule is not { } list || list.ElementAtOrDefault(map) is not { } war)
            return 0;
        var offset = shardService.GetShardConfig(player.Shard).DeclareTimeOffset * SecondsPerHour;
        // The list changes for all shards at once, but each begins its wars by its own clock. For some hours, it may be a round behind the list or ahead of it.
        var round = list.Sum(static x => x.Length) * Constants.SECONDS_IN_DAY;
        var shift = (long)Math.Floor((Now + offset - list[0].StartUTX) / (double)round) * round;
        return war.StartUTX - offset + (list[0].StartUTX + shift < WarEntryCountdownUtx ? 0 : shift);
    }

    /// <summary>True if the player has seen this group since the present period began.</summary>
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
