namespace Duskmere;

public sealed class SellRequest : GameRequest
{
    public List<string>? AccessoryIds { get; set; }
    public List<string>? SubAccessoryIds { get; set; }
}
