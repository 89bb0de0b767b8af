namespace Duskmere;

public sealed class SummonRequest : GameRequest
{
    public string? Banner { get; set; }
    public int SpinIndex { get; set; }
    public bool UseTickets { get; set; }
}
