namespace Duskmere;

/// <summary>Shards that fight their wars together.</summary>
public sealed class ClusterConfig
{
    public string Instance { get; set; } = null!;

    /// <summary>Hours from UTC to the cluster's own clock.</summary>
    public int DailyActivityTimeOffset { get; set; }

    public int DeclareTimeOffset { get; set; }

    /// <summary>Number of "Legend" leagues.</summary>
    public int NumCGW1 { get; set; }

    /// <summary>Number of "Hero" leagues.</summary>
    public int NumCGW2 { get; set; }

    /// <summary>Number of "Veteran" leagues.</summary>
    public int NumCGW3 { get; set; }

    public long ClusterWarStart { get; set; }
    public List<int>? ShardList { get; set; }
}
