namespace Nightlore;

/// <summary>Knows how much the player has of what isn't counted in plain numbers.</summary>
public interface IItemAmount
{
    /// <returns>With markup; none for other things.</returns>
    string? Find(PackageItemData item);
}
