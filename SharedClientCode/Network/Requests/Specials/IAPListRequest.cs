namespace Duskmere;

public sealed class IAPListRequest : GameRequest
{
    public string? Track { get; set; }
}
