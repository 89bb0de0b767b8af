/*
 * Describes a shop with its place in the order, its end and its trades. Trades may be null, and
 * each trade names its shop in turn.
 */
namespace Duskmere;

public sealed class ShopClient
{
    public string Name { get; set; } = null!;
    public int Arrange { get; set; }
    public long Stop { get; set; }
    public int MinLevel { get; set; }
    public string Icon { get; set; } = null!;
    public Dictionary<string, ShopTradeClient>? Trades { get; set; }
}
