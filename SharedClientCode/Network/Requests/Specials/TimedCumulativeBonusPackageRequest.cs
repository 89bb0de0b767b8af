namespace Duskmere;

public sealed class TimedCumulativeBonusPackageRequest : GameRequest
{
    public string? Name { get; set; }
    public bool Status { get; set; }
    public bool FreeSpin { get; set; }
    public bool Buy1 { get; set; }
    public bool Buy10 { get; set; }
    public bool UseTickets { get; set; }
}
