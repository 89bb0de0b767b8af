namespace Duskmere;

public sealed class IAPTrackClaimRequest : GameRequest
{
    public string? Track { get; set; }
    public string? Item { get; set; }
}
