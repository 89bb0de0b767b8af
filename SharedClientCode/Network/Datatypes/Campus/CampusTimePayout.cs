namespace Duskmere;

/// <summary>What a span of time on the campus has produced.</summary>
public sealed class CampusTimePayout
{
    public float[]? Capital { get; set; }
    public int CapitalIndex { get; set; }
    public float[]? Inspiration { get; set; }
    public int InspirationIndex { get; set; }
    public PackagePayout? Payout { get; set; }
    public long CampusRankXp { get; set; }
    public long ConquestRankXp { get; set; }

    /// <summary>In seconds.</summary>
    public long TimePassed { get; set; }

    public long Xp => CampusRankXp + ConquestRankXp;
}
