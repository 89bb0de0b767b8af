using Brindle.Battle;

namespace Duskmere;

/// <summary>Where in the game an item can be found.</summary>
public sealed class ItemLocations : Model
{
    public List<ItemLocation>? Locations { get; set; }
}
