namespace Duskmere;

public sealed class ItemLocation
{
    /// <summary>The route that leads there.</summary>
    public string Popup { get; set; } = null!;

    public string ImageAddress { get; set; } = null!;
}
