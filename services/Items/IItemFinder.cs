namespace Nightlore;

/// <summary>Finds the exact place where a kind of thing can be had.</summary>
public interface IItemFinder
{
    /// <returns>The way there; none for other things, and while the player hasn't come so far.</returns>
    Task<Action?> FindAsync(PackageItemData item);
}
