using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>When the wars of one clock begin. Each has a map of its own; after the last one the first comes again.</summary>
/// <param name="Offset">Seconds from UTC to the clock of those who fight.</param>
public sealed record WarCalendar(WarSchedule First, long Offset)
{
    public const int Maps = 4;

    public long Days => First.Length;

    private long Length => First.Length * Constants.SECONDS_IN_DAY;

    /// <summary>The war that runs at that time; the first one before it has begun.</summary>
    public long PeriodAt(long time) => Math.Max(0, Math.DivRem(time + Offset - First.StartUTX, Length).Quotient);

    /// <summary>In Unix seconds.</summary>
    public long StartOf(long period) => First.StartUTX + period * Length - Offset;

    /// <summary>The first of the wars that the game lists together with this one.</summary>
    public static long FirstListedWith(long period) => period - period % Maps;

    /// <summary>What the game is told: the running wars and those that belong to them. A cluster's last one never counts as the present, so there is one more.</summary>
    internal static ClientConfig ListWars(WorldContent content, long now)
    {
        var config = CommonUtils.Copy(content.ClientConfig);
        config.WarSchedule = new WarCalendar(config.WarSchedule![0], 0).ListedAt(now, Maps);
        config.ClusterWarSchedule = new WarCalendar(config.ClusterWarSchedule![0], 0).ListedAt(now, Maps + 1);
        return config;
    }

    /// <summary>Changes with what is listed.</summary>
    internal static long CountLists(WorldContent content, long now) =>
        new WarCalendar(content.ClientConfig.WarSchedule![0], 0).PeriodAt(now) / Maps + new WarCalendar(content.ClientConfig.ClusterWarSchedule![0], 0).PeriodAt(now) / Maps;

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
