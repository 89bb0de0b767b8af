using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A character or postcard with the steps of its awakening; the quantity counts those steps.</summary>
public partial class AwakenedItemData : RarityPackageItemData
{
    [ObservableProperty] private bool owned;

    public AwakenedItemData() { }

    public AwakenedItemData(Monster monster, long quantity, bool owned, string collectionName) : base(monster, collectionName, quantity) => Owned = owned;

    public AwakenedItemData(PostCard postCard, long quantity, bool owned, string collectionName) : base(postCard, collectionName, quantity) => Owned = owned;

    /// <summary>Tokens to spare are no further steps.</summary>
    public long Steps => Math.Min(Quantity, Tables.MAX_AWAKENING);

    /// <summary>None for a postcard.</summary>
    public string? CharacterName => (Model as Monster)?.CharacterName;
    public bool Awakened => Quantity == Tables.MAX_AWAKENING;
    public bool HasOneStars => Quantity > 0;
    public bool HasTwoStars => Quantity > 1;
    public bool HasThreeStars => Quantity > 2;
    public bool HasFourStars => Quantity > 3;
    public float AwakenedPercent => Owned && Quantity != 0 ? (Quantity + 1) / (float)(Tables.MAX_AWAKENING + 1) : 0;
    public long OwnedAndAwakenedQuantity => Owned ? Quantity + 1 : Quantity;
}
