namespace Duskmere;

public sealed class ImproveSpiritRequest : GameRequest
{
    public string? HeldBy { get; set; }
    public string? Spirit { get; set; }
    public string[]? SpiritsToFuseIn { get; set; }
}
