/*
 * Lets a template's button open the info or reward popup for a fixed item. The row is built from
 * the authored texts on first use and then kept, unless other code sets one.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Explains one item, whose name and category are in the template.</summary>
public sealed class ShowItemInfoHelper : Component
{
    [Authored] private string itemName = "";
    [Authored] private string category = "";

    /// <summary>For what has none of its own.</summary>
    [Authored] private string? picture;
    [Inject] private IPopupFactory popupFactory = null!;

    private PackageItemData? packageItem;

    public PackageItemData PackageItem { get => packageItem ??= ItemInfoRow.Create(itemName, category, picture); set => packageItem = value; }

    [Wired]
    public void ShowInfo() => InfoPopups.ShowItem(PackageItem, popupFactory);

    [Wired]
    public void ShowReward() => InfoPopups.ShowReward(PackageItem, popupFactory);
}

internal static class ItemInfoRow
{
    /// <summary>
    /// A null picture leaves FullSizeImage at "FS" plus the name. The key turns null parts into
    /// empty strings, but the row itself keeps them null.
    /// </summary>
    public static PackageItemData Create(string? name, string? category, string? picture = null) =>
        new() { CollectionName = category, ItemName = name, FullSizeImage = picture, InventoryKey = new InventoryKey(category ?? "", name ?? "") };
}
