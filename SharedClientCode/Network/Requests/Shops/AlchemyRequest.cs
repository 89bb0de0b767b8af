namespace Duskmere;

public sealed class AlchemyRequest : GameRequest
{
    public int Count { get; set; }
}
