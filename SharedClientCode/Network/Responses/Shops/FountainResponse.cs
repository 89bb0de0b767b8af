namespace Duskmere;

public sealed class FountainResponse : GameResponse
{
    public PackagePayout? Payout { get; set; }
}
