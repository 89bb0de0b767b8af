namespace Duskmere;

public sealed class SweepstakeResponse : GameResponse
{
    public string? Name { get; set; }
    public long Stop { get; set; }
    public int Entries { get; set; }
    public int MaxEntries { get; set; }
    public int TotalEntries { get; set; }
    public string? Template { get; set; }
    public int Arrange { get; set; }
    public int NextIncrease { get; set; }
    public string? GiftCodeUrl { get; set; }
    public bool Ended { get; set; }
}
