using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class BattleConfirmationViewModel(
    PlayerProfile player, PlayerSave save, TeamService team, IPopupFactory popupFactory, IModelMultiContainerProvider cache,
    ILocalization localization) : VisualViewModelBase
{
    private const string TeamRoute = "BattleDeckSelection";

    private string teamNameKey = "UI/TeamManagementPlatoonChoice";
    private Action? onStartBattle;
    private bool isStarted;
    private PlatoonType type;
    private int loads;
    private bool isNaming;

    /// <summary>Nothing is known of the enemy but name and level.</summary>
    private bool isNamedOnly;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasPlatoons), nameof(TeamsSent), nameof(SendsSeveral))]
    private List<PlatoonLineupInstanceDetails> platoons = [];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(EnemyNameKey), nameof(EnemyLevel), nameof(EnemyMonster))]
    private MonsterInstance? enemy;

    /// <summary>All opponents, where they are known.</summary>
    [ObservableProperty] private List<TowerGuest> company = [];

    [ObservableProperty] private string? animationName;
    [ObservableProperty] private bool canStartBattle;
    [ObservableProperty] private string? backgroundAddress;

    /// <summary>So many line-ups may fight.</summary>
    [ObservableProperty] private long platoonsAllowed;
    [ObservableProperty] private Task<List<PlatoonLineupInstanceDetails>>? platoonsAsync;

    public long HideBattleConfirmationUntilUTX { get; private set; } = save.Data?.GameSettings?.HideBattleConfirmationUntilUTX ?? 0;

    public bool IsInitializing { get; private set; }
    public bool IsInitialized { get; private set; }
    public bool HasPlatoons => Platoons.Count > 0;
    public int TeamsSent => Platoons.Count;
    public bool SendsSeveral => TeamsSent > 1;
    public Monster? EnemyMonster => Enemy?.Monster;
    public string? EnemyNameKey => Enemy?.Monster?.NameKey;
    public long EnemyLevel => Enemy is null ? 1 : isNamedOnly ? Tables.HeroLevel(Enemy.Xp) : Tables.CharLevel(Enemy.Xp, 0);
    public string PlayerName => player.CustomName;
    public long PlayerLevel => player.Rank;
    public string TitleNameKey => "GenericBattleConfirmatioTitleName";

    public string? TeamName
    {
        get
        {
            if (string.IsNullOrEmpty(field) && !isNaming)
                UpdateTeamName();
            return field;
        }
        private set => SetProperty(ref field, value);
    }

    public bool CanChangeTeam => popupFactory.TryGetPopupSettingByRoute(TeamRoute, out _);

    /// <summary>Everyone who will fight, in the order in which they enter.</summary>
    public ListModel<MonsterInstanceDetails> Fighters { get; } = [];

    public void Initiliaze(
        Action? startBattle, int maxPlatoons, PlatoonType type, string enemyName, long enemyLevel, string? background, string animation, string teamKey)
    {
        isNamedOnly = true;
        Initiliaze(startBattle, maxPlatoons, type, new MonsterInstance { ModelType = enemyName, Xp = Tables.HeroXpAtLevel((int)enemyLevel) },
            background, animation, teamKey);
    }

    public void Initiliaze(
        Action? startBattle, int maxPlatoons, PlatoonType type, MonsterInstance enemyInstance, string? background, string animation, string teamKey)
    {
        if (enemyInstance.Monster is null)
            enemyInstance.CacheSingleton(cache.GetProvider<Monster>());
        (teamNameKey, onStartBattle) = (teamKey, startBattle);
        (PlatoonsAllowed, Enemy, BackgroundAddress, AnimationName) = (maxPlatoons, enemyInstance, background, animation);
        LoadPlatoons(maxPlatoons, type);
    }

    /// <summary>What the one in the picture can do.</summary>
    public void ShowEnemy()
    {
        if (Enemy is { Monster: not null } foe)
            CharacterSkillsDetailsView.Show(popupFactory, MonsterInstanceDetails.Get(foe, cache, player.Rank));
    }

    public void LoadPlatoons(int maxPlatoons, PlatoonType type) => LoadPlatoonsAsync(maxPlatoons, type).Forget();

    public async Task LoadPlatoonsAsync(int maxPlatoons, PlatoonType type)
    {
        var load = ++loads;
        this.type = type;
        (IsInitializing, IsInitialized, CanStartBattle) = (true, false, false);
        try
        {
            PlatoonsAsync = team.GetPlatoonsAsync(type, maxPlatoons);
            var found = await PlatoonsAsync;
            if (load != loads)
                return;
            Platoons = found;
            Fighters.Clear();
            foreach (var fighter in found.SelectMany(static x => x.Instances).OfType<MonsterInstanceDetails>())
                Fighters.Add(fighter);
            CanStartBattle = HasPlatoons;
            IsInitialized = true;
        }
        finally
        {
            if (load == loads)
                IsInitializing = false;
        }
    }

    public void UpdateTeamName() => UpdateTeamNameAsync().Forget();

    public async Task UpdateTeamNameAsync()
    {
        isNaming = true;
        try
        {
            var (index, page) = await team.GetPlatoonAsync(type);
            TeamName = string.IsNullOrEmpty(page.Name)
                ? localization.GetLocalizedString(teamNameKey, null, new Dictionary<string, object> { ["variable"] = index + 1 })
                : page.Name;
        }
        finally
        {
            isNaming = false;
        }
    }

    /// <summary>Once: a second tap would start a second battle.</summary>
    /// <param name="view">Closes, whatever the battle has opened above it.</param>
    public void StartBattle(IVisualBase view)
    {
        if (isStarted)
            return;
        isStarted = true;
        onStartBattle?.Invoke();
        popupFactory.CloseThisPopup(view);
    }

    /// <summary>The team that will fight: the main one, where no other is kept.</summary>
    public void ChangeTeam() => popupFactory.ShowPopupOnTopByAddressAsync(TeamRoute, team.KeepsItsTeam(type) ? type : PlatoonType.Main).Forget();

    public void OnShowHideSettingsChange(bool hide) =>
        HideBattleConfirmationUntilUTX = hide ? CommonUtils.UnixTimeSeconds(Clock.Current.GetLocalNow().Date.AddDays(1)) : 0;

    public override void OnExited()
    {
        base.OnExited();
        if (save.Data?.GameSettings is not { } settings || settings.HideBattleConfirmationUntilUTX == HideBattleConfirmationUntilUTX)
            return;
        settings.HideBattleConfirmationUntilUTX = HideBattleConfirmationUntilUTX;
        save.WriteAsync().Forget();
    }
}
