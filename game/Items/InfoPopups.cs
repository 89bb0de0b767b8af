using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Which popup explains a thing: the one place to change when a kind of thing gets a popup of its own.</summary>
public static class InfoPopups
{
    /// <summary>From it one can always choose.</summary>
    private const string OpenForever = "SelectPostCardChestA";

    /// <summary>Explains a row of any kind. A gem of the catalogue says all there is to say by itself.</summary>
    public static void Show(PackageItemData? row, bool canSell, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory)
    {
        if (row is ModelPackageItemData { Model: { } model })
            ShowModel(model, row.Level, canSell, catalogue, popupFactory);
        else if (row is not null and not ModelPackageItemData)
            ShowItem(row, popupFactory);
    }

    public static void ShowItem(PackageItemData item, IPopupFactory popupFactory) => ItemInfoSimpleView.Show(item, popupFactory);

    /// <summary>The same for something that was just won.</summary>
    public static void ShowReward(PackageItemData item, IPopupFactory popupFactory) => ItemInfoRewardView.Show(item, popupFactory);

    /// <param name="item">The chest's row.</param>
    /// <param name="chest">What the player knows of it; without that it can only be looked at.</param>
    /// <param name="popupFactory">Opens it.</param>
    public static void ShowChest(PackageItemData item, ChestClient? chest, IPopupFactory popupFactory)
    {
        if (item.ItemName == OpenForever)
            ChestDetailsSelectionView.Show(popupFactory);
        else if (chest is null)
            ShowChestViewOnly(item, popupFactory);
        else
            ChestDetailsView.Show(item.ItemName ?? "", popupFactory);
    }

    public static void ShowChestViewOnly(PackageItemData item, IPopupFactory popupFactory) => ChestDetailsViewOnlyView.Show(item.ItemName ?? "", popupFactory);

    public static void ShowCharacter(Monster character, IPopupFactory popupFactory) => InspectCharacterView.Show(character, popupFactory);

    public static void ShowPostCard(PostCard postCard, IPopupFactory popupFactory) => InspectPostCardView.Show(postCard, popupFactory);

    public static void ShowSpirit(SpiritInstanceDetails spirit, IPopupFactory popupFactory) => SpiritViewOnly.Show(popupFactory, spirit);

    public static void ShowAccessory(AccessoryInstanceDetails accessory, bool canSell, IPopupFactory popupFactory) =>
        AccessoryInfoView.Show(accessory, popupFactory, canSell);

    /// <summary>Equipment is shown as it would be when nobody wears it.</summary>
    private static void ShowModel(Model model, int level, bool canSell, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory)
    {
        switch (model)
        {
            case Monster character:
                ShowCharacter(character, popupFactory);
                break;
            case PostCard postCard:
                ShowPostCard(postCard, popupFactory);
                break;
            case Spirit spirit:
                ShowSpirit(new(null, new() { ModelType = spirit.Name, Spirit = spirit }, catalogue.BattleStatsProvider), popupFactory);
                break;
            case Accessory accessory:
                ShowAccessory(new MainAccessoryInstanceDetails(1, null, new() { ModelType = accessory.Name, BattleStatTrackIndex = level }, catalogue), canSell, popupFactory);
                break;
            case SubAccessory accessory:
                ShowAccessory(new SubAccessoryInstanceDetails(1, null, new() { ModelType = accessory.Name, BattleStatTrackIndex = level }, catalogue), canSell, popupFactory);
                break;
        }
    }
}
