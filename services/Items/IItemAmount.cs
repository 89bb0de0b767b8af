namespace Nightlore;

/// <summary>Finds how much the player has of things that aren't counted in plain numbers.</summary>
public interface IItemAmount
{
    /// <returns>With markup; none for other things.</returns>
    string? Find(PackageItemData item);
}
