using System.Globalization;

namespace Duskmere;

/// <summary>
/// A shard's war is named by the shard's number, a war of several shards "cluster-league-number".
/// </summary>
public static partial class WarConstants
{
    public const int GUILDS_PER_CLUSTER_WAR = 4;
    public const string LEGEND_GROUP = "Legend";
    public const string HERO_GROUP = "Hero";
    public const string VETERAN_GROUP = "Veteran";

    public static string ClusterFromInstance(string instance) => Split(instance).Cluster;

    public static string LeagueFromInstance(string instance) => Split(instance).League;

    public static int LeagueNumberFromInstance(string instance)
    {
        var dash = instance.LastIndexOf('-');
        return dash >= 0 && int.TryParse(instance.AsSpan(dash + 1), NumberStyles.None, CultureInfo.InvariantCulture, out var number)
            ? number
            : throw BadName(instance);
    }

    public static string LeagueGroupIDFromInstance(string instance) =>
        ((char)('A' + Math.Clamp(LeagueNumberFromInstance(instance), 1, 26) - 1)).ToString();

    public static string LeagueNameKeyFromInstance(string instance) => "WarLeague_" + LeagueFromInstance(instance);

    public static int LeagueIndexFromInstance(string instance) => LeagueFromInstance(instance) switch
    {
        LEGEND_GROUP => 1,
        HERO_GROUP => 2,
        VETERAN_GROUP => 3,
        _ => throw new ArgumentException("Unknown league type:" + instance),
    };

    public static string InstanceNameFromValues(string cluster, string league, int index) => $"{cluster}-{league}-{index}";

    public static string LeagueNameFromIndex(int index) => index switch
    {
        1 => LEGEND_GROUP,
        2 => HERO_GROUP,
        3 => VETERAN_GROUP,
        _ => throw new ArgumentException("What league index is:" + index),
    };

    public static List<string> GetClusterWarLeagueGroupIDs(int legendCount, int heroCount, int veteranCount, string? clusterId = null)
    {
        var prefix = string.IsNullOrEmpty(clusterId) ? "" : clusterId + "-";
        var ids = new List<string>();
        AddLeague(LEGEND_GROUP, legendCount);
        AddLeague(HERO_GROUP, heroCount);
        AddLeague(VETERAN_GROUP, veteranCount);
        return ids;

        void AddLeague(string league, int count)
        {
            for (var number = 1; number <= count; number++)
            {
                ids.Add($"{prefix}{league}-{number}");
            }
        }
    }

    public static string MapAddress(int index, bool isCluster) => MapName(index, isCluster);

    public static string MapNameKey(int index, bool isCluster) => "War/" + MapName(index, isCluster);

    public static string CastleNameKey(int warMap, string castleName, bool isCluster) =>
        $"War/{MapName(warMap, isCluster)}_{castleName}";

    public static string CastleShortNameKey(int warMap, string castleName, bool isCluster) =>
        CastleNameKey(warMap, castleName, isCluster) + "_Short";

    public static (string? Table, string Entry) SplitTableAndEntryFromKey(string? key, string? defaultTable = "UI")
    {
        if (string.IsNullOrEmpty(key))
        {
            return (defaultTable, "");
        }

        var slash = key.IndexOf('/');
        return slash < 0 ? (defaultTable ?? "UI", key) : (key[..slash], key[(slash + 1)..]);
    }

    private static string MapName(int index, bool isCluster) => (isCluster ? "ClusterMap" : "WarMap") + index;

    private static (string Cluster, string League) Split(string instance)
    {
        var last = instance.LastIndexOf('-');
        var previous = last > 0 ? instance.LastIndexOf('-', last - 1) : -1;
        return previous >= 0 ? (instance[..previous], instance[(previous + 1)..last]) : throw BadName(instance);
    }

    private static ArgumentException BadName(string instance) => new("Bad cluster war name:" + instance);
}
