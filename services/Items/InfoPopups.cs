using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Implemented by the state of a popup that introduces a member of the school.</summary>
public interface IIntroduction
{
    string? Member { get; }
}

/// <summary>Which popup explains a thing: the one place to change when a kind of thing gets a popup of its own.</summary>
public static class InfoPopups
{
    public const string CharacterRoute = "InspectCharacter";
    public const string PostCardRoute = "InspectPostCard";

    /// <summary>From it one can always choose.</summary>
    private const string OpenForever = "SelectPostCardChestA";

    /// <summary>Explains a row of any kind. A gem with its record needs no popup.</summary>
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
            popupFactory.ShowPopupOnTopByAddressAsync("PostCardAlbum").Forget();
        else if (chest is null)
            ShowChestViewOnly(item, popupFactory);
        else
            popupFactory.ShowPopupOnTopByAddressAsync("Chest", item.ItemName ?? "").Forget();
    }

    public static void ShowChestViewOnly(PackageItemData item, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopByAddressAsync("ChestContents", item.ItemName ?? "").Forget();

    public static void ShowCharacter(Monster character, IPopupFactory popupFactory) => Introduce(CharacterRoute, character.Name, popupFactory, character);

    /// <summary>Shows the profile of a character of the school.</summary>
    /// <param name="name"><param name="name">The character's short name.</param></param>
    public static void ShowProfile(string name, IPopupFactory popupFactory, bool showsRewards = false) =>
        popupFactory.ShowPopupOnTopByAddressAsync("CharacterProfile", name, showsRewards).Forget();

    public static void ShowRanking(Monster character, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopByAddressAsync("CharactersRanking", character).Forget();

    /// <summary>Only those of the highest rarity are ranked.</summary>
    public static bool HasRanking(MonsterInstanceDetails character, AccountVariables variables) =>
        variables.IsInitialTutorialDone && character.Rarity == MonsterRarity.SSR;

    public static void ShowPostCard(PostCard postCard, IPopupFactory popupFactory) => Introduce(PostCardRoute, postCard.Name, popupFactory, postCard);

    public static void ShowSpirit(SpiritInstanceDetails spirit, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopByAddressAsync("SpiritViewOnly", spirit).Forget();

    public static void ShowAccessory(AccessoryInstanceDetails accessory, bool canSell, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopByAddressAsync("AccessoryInfo", accessory, canSell).Forget();

    /// <summary>Shows one popup of each kind at a time: a member who is shown already isn't opened again, and another one takes the place.</summary>
    public static void Introduce(string route, string member, IPopupFactory popupFactory, params object?[] userObjects)
    {
        if (popupFactory.FindTopPopup<IVisualBase>(x => x.PopupCreationSettings?.Name == route) is { } open)
        {
            if ((open.ViewModelHandle as IIntroduction)?.Member == member)
                return;
            popupFactory.CloseThisPopup(open);
        }
        popupFactory.ShowPopupOnTopByAddressAsync(route, userObjects).Forget();
    }

    /// <summary>Shows equipment as it is when no character wears it.</summary>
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
                ShowAccessory(new MainAccessoryInstanceDetails(1, null, new() { ModelType = accessory.Name, BattleStatTrackIndex = level },
                    catalogue), canSell, popupFactory);
                break;
            case SubAccessory accessory:
                ShowAccessory(new SubAccessoryInstanceDetails(1, null, new() { ModelType = accessory.Name, BattleStatTrackIndex = level },
                    catalogue), canSell, popupFactory);
                break;
        }
    }
}
