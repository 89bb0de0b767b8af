using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The start times of wars. Each war has the next map; after the last map, the first comes again.</summary>
/// <param name="Offset">Seconds from UTC to the local time of the shard or cluster.</param>
public sealed record WarCalendar(WarSchedule First, long Offset)
{
    public const int Maps = 4;

    /// <summary>Wars between shards in one list, about five years of them: a running game restarts for a new list.</summary>
    private const int Listed = 32 * Maps;

    public long Days => First.Length;

    private long Length => First.Length * Constants.SECONDS_IN_DAY;

    /// <summary>Number of the war that runs at that time; before the first one, that of the first.</summary>
    public long PeriodAt(long time) => Math.Max(0, Math.DivRem(time + Offset - First.StartUTX, Length).Quotient);

    /// <summary>Start of a war, in Unix seconds.</summary>
    public long StartOf(long period) => First.StartUTX + period * Length - Offset;

    /// <summary>Number of the first war in the list that the game gets with this one.</summary>
    public static long FirstListedWith(long period) => period - period % Maps;

    /// <summary>
    /// The lists for the game, from the present round on. A game keeps its list until the next one is due,
    /// and some days longer. The last entry never counts as running.
    /// </summary>
    internal static ClientConfig ListWars(WorldContent content, long now)
    {
        var config = CommonUtils.Copy(content.ClientConfig);
        config.WarSchedule = new WarCalendar(config.WarSchedule![0], 0).ListedAt(now, Maps);
        config.ClusterWarSchedule = new WarCalendar(config.ClusterWarSchedule![0], 0).ListedAt(now, Listed + 2 * Maps);
        return config;
    }

    /// <summary>Changes when games need a new list. A shard's own later wars they add by themselves.</summary>
    internal static long CountLists(WorldContent content, long now) => new WarCalendar(content.ClientConfig.ClusterWarSchedule![0], 0).PeriodAt(now) / Listed;

    private List<WarSchedule> ListedAt(long time, int count)
    {
        var first = FirstListedWith(PeriodAt(time));
        return [.. Enumerable.Range(0, count).Select(x => new WarSchedule { Length = First.Length, StartUTX = First.StartUTX + (first + x) * Length })];
    }

    public static WarCalendar Of(string instance, WorldContent content)
    {
        var config = content.ClientConfig;
        return ClusterUtility.IsCluster(instance)
            ? new(config.ClusterWarSchedule![0], content.Clusters[WarConstants.ClusterFromInstance(instance)].DeclareTimeOffset * 3600L)
            : new(config.WarSchedule![0], content.Shards[int.Parse(instance, CultureInfo.InvariantCulture)].DeclareTimeOffset * 3600L);
    }
}
