namespace Duskmere;

/// <summary>Common items are counted, not kept one by one.</summary>
public sealed class CommonEQ
{
    public Dictionary<string, int>? CommonAccessories { get; set; }
    public Dictionary<string, int>? CommonSubAccessories { get; set; }
    public Dictionary<string, int>? CommonAccessoriesMax { get; set; }
    public Dictionary<string, int>? CommonSubAccessoriesMax { get; set; }
}
