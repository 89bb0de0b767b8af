namespace Duskmere;

public sealed class ExchangeShopResponse : GameResponse
{
    public Dictionary<string, ShopClient>? Shops { get; set; }
    public long Refresh { get; set; }
    public PackagePayout? BonusPayout { get; set; }
    public PackagePayout? Payout { get; set; }

    /// <summary>By shop, then by trade.</summary>
    public Dictionary<string, Dictionary<string, int>>? ExistingTradeCounts { get; set; }

    /// <summary>By shop, then by trade.</summary>
    public Dictionary<string, Dictionary<string, int>>? BonusCounts { get; set; }
}
