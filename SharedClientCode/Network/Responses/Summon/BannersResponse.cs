namespace Duskmere;

public sealed class BannersResponse : GameResponse
{
    public List<BannerClient>? Banners { get; set; }
    public long Refresh { get; set; }
    public PackagePayout? Payout { get; set; }
}
