namespace Duskmere;

public sealed class GetPlatoonsRequest : GameRequest
{
    public string? Uid { get; set; }
}
