namespace Duskmere;

public sealed class ImprovingEggRequest : GameRequest
{
    public string? Name { get; set; }
    public bool Status { get; set; }
    public bool StepForward { get; set; }
}
