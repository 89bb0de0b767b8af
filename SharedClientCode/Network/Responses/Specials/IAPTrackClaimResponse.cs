namespace Duskmere;

public sealed class IAPTrackClaimResponse : GameResponse
{
    public PackagePayout? FreePayout { get; set; }
    public PackagePayout? PaidPayout { get; set; }
    public PackagePayout? Paid2Payout { get; set; }
}
