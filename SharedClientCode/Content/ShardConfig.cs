namespace Duskmere;

/// <summary>One server shard.</summary>
public sealed class ShardConfig
{
    public string Lang { get; set; } = null!;
    public string Region { get; set; } = null!;
    public string Instance { get; set; } = null!;

    /// <summary>Hours from UTC to the shard's own clock.</summary>
    public int DailyActivityTimeOffset { get; set; }

    /// <summary>Never offered to players.</summary>
    public bool Dev { get; set; }

    public int DeclareTimeOffset { get; set; }
    public bool Primary { get; set; }
    public string Name { get; set; } = null!;
    public ShardState State { get; set; }
    public int MaxConquestLevel { get; set; }
    public bool FullWithEitherTotal { get; set; }
}
