namespace Duskmere;

public sealed class SummonResponse : GameResponse
{
    public List<string>? WonTypes { get; set; }
    public PackagePayout? Payout { get; set; }
    public bool LimitSpinFinished { get; set; }
}
