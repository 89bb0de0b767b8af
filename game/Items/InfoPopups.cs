using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <summary>Which popup explains a thing: the one place to change when a kind of thing gets a popup of its own.</summary>
public static class InfoPopups
{
    public static void ShowCharacter(Monster character, IPopupFactory popupFactory) => ShowModel(character, popupFactory);

    public static void ShowPostCard(PostCard postCard, IPopupFactory popupFactory) => ShowModel(postCard, popupFactory);

    public static void ShowSpirit(SpiritInstanceDetails spirit, IPopupFactory popupFactory) => ShowModel(spirit.Spirit, popupFactory);

    public static void ShowAccessory(AccessoryInstanceDetails accessory, bool canSell, IPopupFactory popupFactory)
    {
        _ = canSell;
        ShowModel(accessory.Model, popupFactory);
    }

    public static void ShowItem(PackageItemData item, IPopupFactory popupFactory) => ItemInfoSimpleView.Show(item, popupFactory);

    private static void ShowModel(Model? model, IPopupFactory popupFactory)
    {
        if (PackageItemDataUtility.ItemDataFromModel(model) is { } row)
            ShowItem(row, popupFactory);
    }
}
