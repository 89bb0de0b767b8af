namespace Duskmere;

public sealed class VIPData
{
    /// <summary>By loyalty level.</summary>
    public Dictionary<int, List<VIPDealServer>>? VipDeals { get; set; }

    public int VipPoints { get; set; }
    public bool VipChestClaimable { get; set; }
}
