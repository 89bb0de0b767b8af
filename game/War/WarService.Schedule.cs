using System.Globalization;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class WarService
{
    private const int SecondsPerHour = 3600;

    /// <summary>As many wars are a round. Then the first map comes again.</summary>
    private const int Maps = 4;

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

    /// <summary>When the present groups of the cluster were drawn; 0 before the first draw.</summary>
    public long ClusterDrawUtx => ClusterPeriod >= 0 ? ClusterSchedule![ClusterPeriod].StartUTX - ClusterOffset : 0;

    private ClusterConfig? Cluster => player.Cluster is { Length: > 0 } cluster ? clusterService.GetClusterConfig(cluster) : null;
    private List<WarSchedule>? ClusterSchedule =>
        IsClusterWarAvailable ? ListRound(jsonInvalidationService.ClientConfig.ClusterWarSchedule, ClusterOffset) : null;
    private long ClusterOffset => (Cluster?.DailyActivityTimeOffset ?? 0) * SecondsPerHour;
    private int ClusterPeriod => GetClusterScheduleIndexAt(timeService.NowUTX + ClusterOffset, ClusterSchedule);

    /// <summary>Index of the running period. Each lasts until the next one starts; the last is compared with the first, so it is never found.</summary>
    public static int GetClusterScheduleIndexAt(long time, List<WarSchedule>? schedule) =>
        schedule is null
            ? -1
            : Enumerable.Range(0, schedule.Count).FirstOrDefault(x => schedule[x].StartUTX <= time && time < schedule[(x + 1) % schedule.Count].StartUTX, -1);

    /// <summary>The war on this map in the present round. Its cats are drawn by its start, so a new round begins for all shards at once.</summary>
    /// <param name="instance">A war between servers has a schedule of its own.</param>
    public WarSchedule? GetWarSchedule(int map, string? instance = null) =>
        (instance is not null && ClusterUtility.IsCluster(instance)
            ? ClusterSchedule
            : ListRound(jsonInvalidationService.ClientConfig.WarSchedule, offset: 0))?.ElementAtOrDefault(map);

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
        var offset = shardService.GetShardConfig(player.Shard).DeclareTimeOffset * SecondsPerHour;
        return ListRound(jsonInvalidationService.ClientConfig.WarSchedule, offset)?.ElementAtOrDefault(map) is { } war ? war.StartUTX - offset : 0;
    }

    /// <summary>
    /// The wars of the present round, and the first of the next one. The list may be years old, but each war follows the last one without a gap.
    /// </summary>
    /// <param name="offset">Seconds from UTC to the clock by which a round begins.</param>
    private List<WarSchedule>? ListRound(List<WarSchedule>? list, long offset)
    {
        if (list is not [var first, ..])
            return null;
        var length = first.Length * Constants.SECONDS_IN_DAY;
        var start = first.StartUTX + (long)Math.Floor((Now + offset - first.StartUTX) / (double)(Maps * length)) * Maps * length;
        if (start < WarEntryCountdownUtx)
            start = first.StartUTX;
        return [.. Enumerable.Range(0, Maps + 1).Select(x => new WarSchedule { Length = first.Length, StartUTX = start + x * length })];
    }

    /// <summary>True if the player has seen this group since it was drawn.</summary>
    /// <param name="end">When the group's war ends.</param>
    public bool HasSeenWarBracket(string instance, long end) =>
        ClusterWarEntryCountdownUtx > 0 && playerSave.Data?.CW_Bracket?.GetValueOrDefault(ShardInstance) == BracketMark(instance, end);

    /// <param name="end">When the group's war ends.</param>
    public void SetViewedWarBracket(string instance, long end)
    {
        if (ClusterWarEntryCountdownUtx == 0 || playerSave.Data is not { } save)
            return;
        (save.CW_Bracket ??= [])[ShardInstance] = BracketMark(instance, end);
        playerSave.WriteAsync().Forget();
    }

    /// <summary>
    /// Names a group and the draw that it came from, which is the last one before its war ends: shortly after a new draw,
    /// the server may still answer with the old group.
    /// </summary>
    private string BracketMark(string instance, long end)
    {
        var drawn = 0L;
        if (ClusterSchedule is [var first, ..] && end > 0)
        {
            var length = first.Length * Constants.SECONDS_IN_DAY;
            drawn = first.StartUTX + (long)Math.Floor((end + ClusterOffset - first.StartUTX) / (double)length) * length;
        }
        return string.Create(CultureInfo.InvariantCulture, $"{instance}/{drawn}");
    }
}
