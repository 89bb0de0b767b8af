using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>What a character or postcard adds to a stat during a season, step by step.</summary>
public partial class BonusItemData : AwakenedItemData
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(StatKey))] private BattleStats stat;
    [ObservableProperty] private List<float>? bonusValues;
    [ObservableProperty] private List<RelationshipBuffs>? buffs;
    [ObservableProperty] private bool isPercent;

    /// <summary>Which of the values the player has reached.</summary>
    [ObservableProperty] private List<bool>? bonusUnlockedStatus;

    public BonusItemData() { }

    public BonusItemData(Monster monster, StoryEventStatContribution contribution, long quantity, bool owned, string collectionName)
        : this(monster, contribution, quantity, owned, monster.Rarity, collectionName) { }

    public BonusItemData(PostCard postCard, StoryEventStatContribution contribution, long quantity, bool owned, string collectionName)
        : this(postCard, contribution, quantity, owned, postCard.Rarity, collectionName) { }

    public BonusItemData(Model model, StoryEventStatContribution contribution, long quantity, bool owned, MonsterRarity rarity, string collectionName)
    {
        CollectionName = collectionName;
        ItemName = model.Name;
        Model = model;
        Quantity = quantity;
        Rarity = rarity;
        Owned = owned;
        Stat = contribution.Stat;
        BonusValues = contribution.BonusValues;
        FullSizeImage = model.SpriteFullSizeAddress();
        BonusUnlockedStatus = [.. contribution.BonusValues.Select((_, step) => owned || step <= quantity)];
    }

    public string StatKey => Stat.ToString();

    /// <summary>Brushes that awaken one postcard.</summary>
    public sealed partial class MaestroBrushTokenPackageItemData : PackageItemData
    {
        [ObservableProperty] private PostCard? postCard;
        [ObservableProperty] private string? postCardIcon;

        public MaestroBrushTokenPackageItemData() { }

        public MaestroBrushTokenPackageItemData(PostCard postCard, long quantity)
        {
            Icon = nameof(ImproveItemName.MaestroBrush);
            CollectionName = InventoryCategory.MaestroBrushTokens;
            ItemName = "MaestroBrushToken";
            Quantity = quantity;
            InventoryKey = InventoryKeys.MaestroBrushTokens(postCard.Name);
            PostCard = postCard;
            PostCardIcon = postCard.SpriteThumbnailAddress();
        }
    }
}
