namespace Duskmere;

public sealed class ChestResponse : GameResponse
{
    public PackagePayout? Payout { get; set; }
    public ChestClient? ChestClient { get; set; }
}
