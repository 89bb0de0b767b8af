using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

public partial class SummonResultsViewModel(
    IModelMultiContainerProvider catalogue, IPopupFactory popupFactory, INLInventoryProvider inventory) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(Best), nameof(IsBestDouble), nameof(Near), nameof(Others), nameof(HasOthers), nameof(AlreadyHere),
        nameof(AlreadyHereKey), nameof(TokensKey), nameof(TellsOfPostCards),
        nameof(BestLine), nameof(BestCharacter), nameof(IsCharacter), nameof(HasLine), nameof(IsAlone), nameof(IsPassing),
        nameof(IsIntroduced), nameof(AboutKey), nameof(WelcomeKey))]
    private List<PackageItemData?> packageItems = [];

    /// <summary>A payout to show when there is no server's answer.</summary>
    [ObservableProperty] private PackagePayout? packagePayout;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasBrought), nameof(CanOpenBrought))] private PackagePayout? rewardLootPayout;

    private bool hasOpenedRewards;

    /// <summary>All guests, the rarest first, and characters before postcards.</summary>
    private IEnumerable<RarityPackageItemData> Guests =>
        PackageItems.OfType<RarityPackageItemData>().OrderByDescending(static x => x.Rarity).ThenBy(static x => x.Model is not Monster);

    public IModelMultiContainerProvider CacheProvider => catalogue;
    public IPopupFactory PopupFactory => popupFactory;

    public RarityPackageItemData? Best => Guests.FirstOrDefault();
    public bool IsBestDouble => Best is { IsNew: false };

    /// <summary>The next rarest after the best one, who stand in front of the others.</summary>
    public List<RarityPackageItemData> Near => [.. Guests.Skip(1).Take(4)];
    public List<RarityPackageItemData> Others => [.. Guests.Skip(5)];
    public bool HasOthers => Guests.Skip(1).Any();

    /// <summary>How many guests the player had before. Each of them brings a token instead.</summary>
    public int AlreadyHere => Guests.Count(static x => !x.IsNew);
    public virtual string AlreadyHereKey => HasNewTwice ? "SummonAlreadyHereOrTwice" : "SummonAlreadyHere";

    /// <summary>What the tokens are good for.</summary>
    public string TokensKey =>
        Guests.Where(static x => !x.IsNew).All(x => ItemPlaces.IsFullyAwake(x.ItemName ?? "", inventory)) ? "SummonTokensSpare" : "SummonTokensLeft";

    /// <summary>Whether postcards are explained, since new players take them for blanks. Tokens are explained in the same place, and come first.</summary>
    public bool TellsOfPostCards => AlreadyHere == 0 && Guests.Any(static x => x.Model is PostCard);

    /// <summary>Whether a guest is new and came twice in the same invitation.</summary>
    private bool HasNewTwice => Guests.Where(static x => x.IsNew).Any(x => Guests.Any(y => !y.IsNew && y.ItemName == x.ItemName));

    /// <summary>The key of the best guest's line on arrival; empty for postcards.</summary>
    public string BestLine => Best?.Model is Monster monster ? "Monsters/" + monster.GachaGetKey : "";
    public bool IsCharacter => Best?.Model is Monster;
    public bool HasLine => IsCharacter && HasOthers;

    /// <summary>Whether only one character came. It has just introduced itself, so other details are shown here.</summary>
    public bool IsAlone => IsCharacter && !HasOthers;

    /// <summary>Whether the popup closes by itself: on the first night the player has just chosen this character and knows it.</summary>
    public bool IsPassing => IsAlone && popupFactory.FindTopPopup<IOnlyWay>() is not null;
    public bool IsIntroduced => IsAlone && !IsPassing;

    public string AboutKey => (Best?.Model as Monster)?.GachaIntroKey ?? "";

    public string WelcomeKey => IsAlone ? "SummonWelcomeOne" : "SummonWelcome";

    /// <summary>The best guest's character; null for a postcard.</summary>
    public string? BestCharacter => (Best?.Model as Monster)?.CharacterName;

    /// <summary>Whether there are rewards to list besides the guests.</summary>
    public bool HasBrought => RewardLootPayout is not null;

    /// <summary>
    /// Whether the list of rewards can be opened. After the first time its button is switched off but stays, so that no other one moves under the
    /// pointer.
    /// </summary>
    public bool CanOpenBrought => HasBrought && !hasOpenedRewards;

    public void Initialize(SummonResponse? response)
    {
        if (response?.WonTypes is { } won)
            ShowGuests(won);
        RewardLootPayout = response?.Payout;
    }

    [RelayCommand]
    private void IntroduceBest() => InfoPopups.Show(Best, canSell: false, catalogue, popupFactory);

    public void OpenRewardsLoot()
    {
        if (hasOpenedRewards || RewardLootPayout is not { } payout)
            return;
        hasOpenedRewards = true;
        OnPropertyChanged(nameof(CanOpenBrought));
        RewardsLootView.Show(popupFactory, payout);
    }

    protected void ShowGuests(IReadOnlyList<string> won) => PackageItems = [.. won.Select((name, i) =>
    {
        var guest = PackageItemDataUtility.ItemDataFromModel(catalogue.Find(name));
        if (guest is RarityPackageItemData known)
            known.IsNew = NewGuests.IsNew(won, i, inventory);
        return guest;
    })];
}
