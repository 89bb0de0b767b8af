using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Ranks the players by the strength of one character.</summary>
public sealed partial class CharactersRankingViewModel : SteppedRankingsViewModel
{
    private readonly INLInventoryProvider inventory;
    private readonly IModelMultiContainerProvider catalogues;
    private readonly IPopupFactory popups;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(MobNameKey))] private Monster? mob;

    /// <summary>The player's own version of the character.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasOwn))] private MonsterInstanceDetails? details;

    public CharactersRankingViewModel(
        PlayerProfile player, PlayerSave save, HouseMembership house, INLInventoryProvider inventory,
        INetworkService networkService, IModelMultiContainerProvider catalogues, IPopupFactory popups)
        : base(player, save, house, networkService, popups)
    {
        (this.inventory, this.catalogues, this.popups) = (inventory, catalogues, popups);
        DefaultRank = 100;
    }

    /// <summary>All characters' rankings go by the same name, but their places are others.</summary>
    protected override LocalRankings? Seen =>
        Save.Data is { } save && Mob is not null ? new() { User = { [UserLeaderboard.MobPower] = (int)save.GetCustomLong(LastPlace, otherwise: 0) } } : null;

    private string LastPlace => $"CharacterPlace{Mob?.Name}";

    public string MobNameKey => Mob?.NameKey ?? "";
    public bool HasOwn => Details is not null;

    public void Initialize(Monster character)
    {
        Mob = character;
        Details = inventory.TryGetMonster(character.Name, out var own) ? new(Player.Rank, own, catalogues, null) : null;
        Initialize(UserLeaderboard.MobPower, reverse: false);
    }

    public override LeaderboardRequest GenerateLeaderBoardRequest() => new() { UserLeaderboard = Leaderboard, Mob = Mob?.Name };

    protected override void Keep(LocalRankings seen, UserLeaderboard leaderboard, int place) => Save.Data?.SetCustomLong(LastPlace, place);

    /// <summary>A press shows how the character was trained, not its player.</summary>
    protected override RankedGuest GuestOf(UserLeaderboardEntryDetails row) =>
        base.GuestOf(row) with { Show = () => RankedCharacter.Show(row, catalogues, popups) };
}
