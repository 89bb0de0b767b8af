namespace Duskmere;

public sealed class FountainRequest : GameRequest
{
    public string? Fountain { get; set; }
}
