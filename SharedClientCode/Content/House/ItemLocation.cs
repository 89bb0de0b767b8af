namespace Duskmere;

public sealed class ItemLocation
{
    /// <summary>The route that leads there; to a special with its name, as "Specials?NightMarket".</summary>
    public string Popup { get; set; } = null!;

    public string ImageAddress { get; set; } = null!;
}
