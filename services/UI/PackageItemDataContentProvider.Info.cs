using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens information about a reward.</summary>
public sealed partial class PackageItemDataContentProvider
{
    [Authored] private bool canSellAccessories;
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void ConstructInfo(IPopupFactory popups) => popupFactory = popups;

    public void ShowInfo(PackageItemData? row) => InfoPopups.Show(row, canSellAccessories, catalogue, popupFactory);

    /// <summary>Explains the item itself, also when it shows a character.</summary>
    public void ShowItem(PackageItemData? row)
    {
        if (row is not null)
            InfoPopups.ShowItem(row, popupFactory);
    }

    /// <summary>People and equipment as always, everything else as won.</summary>
    public void ShowRewardInfo(PackageItemData? row)
    {
        if (row is ModelPackageItemData)
            ShowInfo(row);
        else if (row is not null)
            InfoPopups.ShowReward(row, popupFactory);
    }

    public void ShowUseChest(PackageItemData? row)
    {
        if (row is not null)
            InfoPopups.ShowChest(row, owned.GetChest(row.ItemName ?? ""), popupFactory);
    }

    public void ShowChestViewOnly(PackageItemData? row)
    {
        if (row is not null)
            InfoPopups.ShowChestViewOnly(row, popupFactory);
    }
}
