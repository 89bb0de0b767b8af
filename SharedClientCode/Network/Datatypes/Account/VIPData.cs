namespace Duskmere;

public sealed class VIPData
{
    /// <summary>By loyalty level.</summary>
    public Dictionary<int, List<VIPDealServer>>? VipDeals { get; set; }

    public int VipPoints { get; set; }
    public bool VipChestClaimable { get; set; }

    /// <summary>The package of the day's chest for a loyalty level.</summary>
    public static string ChestOf(int level) => $"VIPChest{level}";

    /// <summary>Free deals that wait at this level.</summary>
    public int CountFreeDeals(int level) => VipDeals?.GetValueOrDefault(level)?.Count(static x => x is { Cost: 0, Claimed: false }) ?? 0;
}
