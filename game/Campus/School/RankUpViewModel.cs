using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Shows what the new rank changes: strength first, then equipment, then company.</summary>
public sealed partial class RankUpViewModel(
    IPopupFactory popupFactory, INLInventoryProvider inventory, IModelMultiContainerProvider catalogues, HomeChoice homeChoice) : VisualViewModelBase
{
    /// <summary>The last rank that doesn't raise the characters' potential.</summary>
    private const int LastRankWithoutPotential = 60;

    [ObservableProperty] private int startRank;
    [ObservableProperty,
        NotifyPropertyChangedFor(nameof(PotentialIncrease), nameof(WearableLevel), nameof(Friends), nameof(HasMoreFriends))]
    private int endRank;

    /// <summary>The strength of all characters together, with their present equipment.</summary>
    [ObservableProperty] private long powerBefore;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsStronger))] private long power;

    /// <summary>The character on the home screen, who celebrates with the player.</summary>
    public Monster? Companion => homeChoice.MenuCharacterMob;
    public bool PotentialIncrease => EndRank > LastRankWithoutPotential;
    public bool IsStronger => Power > PowerBefore;
    public int WearableLevel => EndRank + Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP;
    public int Friends => Tables.MaxFriends(EndRank);
    public bool HasMoreFriends => Friends > Tables.MaxFriends(StartRank);

    public void Initialize(int before, int now)
    {
        (StartRank, EndRank) = (before, now);
        (PowerBefore, Power) = (PowerAt(before), PowerAt(now));
    }

    public void Close(IVisualBase view) => popupFactory.CloseThisPopup(view);

    private long PowerAt(int rank) => inventory.GetMonsters().Sum(x => new MonsterInstanceDetails(rank, x, catalogues).Power);
}
