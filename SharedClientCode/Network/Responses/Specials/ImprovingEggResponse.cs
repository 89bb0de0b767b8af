namespace Duskmere;

public sealed class ImprovingEggResponse : GameResponse
{
    public int Level { get; set; }
    public PackagePayout? Payout { get; set; }
    public string? NextTicketName { get; set; }
    public int NextTicketCount { get; set; }
}
