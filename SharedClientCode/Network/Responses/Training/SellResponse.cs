namespace Duskmere;

public sealed class SellResponse : GameResponse
{
    public PackagePayout? Payout { get; set; }
}
