namespace Duskmere;

public sealed class StoryChatResponse : GameResponse
{
    public PackagePayout? Payout { get; set; }
}
