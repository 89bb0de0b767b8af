namespace Duskmere;

public sealed class ImprovingEggResponse : GameResponse
{
    public int Level { get; set; }

    /// <summary>In percent, that it hatches with the next step; 0 without an egg.</summary>
    public int HatchPercent { get; set; }

    /// <summary>What may be inside; for an empty nest, inside a new egg.</summary>
    public List<PackageOddsItem>? Inside { get; set; }
    public PackagePayout? Payout { get; set; }
    public string? NextTicketName { get; set; }
    public int NextTicketCount { get; set; }
}
