using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The campus while the player looks at it. Earnings are forecast between the server's answers, which are always right. Held buttons spend from a local
/// copy until the server has answered.
/// </summary>
public sealed partial class CampusViewModel : VisualViewModelBase, ICampusSchool
{
    private const string InputBlock = "CampusBlock";
    private const int SecondsOfCoin = 10;
    public const int SecondsPerHour = 3600;

    private readonly IPopupFactory popups;
    private readonly NetworkService network;
    private readonly EventsService events;
    private readonly StoryEventService stories;
    private readonly CampusService campus;
    private readonly CharacterService characters;
    private readonly InputService input;
    private readonly IncidentalService incidentals;
    private readonly PlayerProfile player;
    private readonly AccountVariables variables;
    private readonly INLInventoryProvider inventory;
    private readonly Brindle.Battle.IModelMultiContainerProvider catalogues;
    private readonly SDKService reminders;
    private readonly PlayerSave save;
    private readonly Host host = Host.Current;
    private Action<string>? onBuildingBuilt;

    [ObservableProperty] private string capital = "0";
    [ObservableProperty] private string inspiration = "0";

    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(NextChallengeFloor), nameof(IsArenaAvailable), nameof(IsCampAvailable),
        nameof(XPProduction), nameof(XPProductionBonus), nameof(HasXpBonus), nameof(FormattedXPProduction))]
    private long challengeFloor;

    /// <summary>The highest level of a classroom that the player's floor allows.</summary>
    [ObservableProperty] private long nextMaxClassLv;

    public CampusViewModel(
        IPopupFactory popups, NetworkService network, EventsService events, StoryEventService stories,
        CampusService campus, CharacterService characters, InputService input,
        IncidentalService incidentals, PlayerProfile player, AccountVariables variables, INLInventoryProvider inventory,
        Brindle.Battle.IModelMultiContainerProvider catalogues, SDKService reminders, PlayerSave save)
    {
        (this.popups, this.network, this.events, this.stories, this.campus, this.characters) = (popups, network, events, stories, campus, characters);
        (this.input, this.incidentals, this.player, this.variables) = (input, incidentals, player, variables);
        (this.inventory, this.catalogues, this.reminders, this.save) = (inventory, catalogues, reminders, save);
        incidentals.RegisterListener(ReceiveHeroRankData);
    }

    /// <summary>The floor of the tower that the player has to win next.</summary>
    public long NextChallengeFloor => ChallengeFloor + 1;
    public bool IsCampAvailable => ChallengeFloor >= CampusUtils.FIRST_CAMP_FLOOR;
    public bool IsArenaAvailable => ArenaDoor.IsOpenAt(ChallengeFloor);

    /// <summary>The rank's experience in an hour of an ordinary day.</summary>
    public float XPProduction => XPPerSecond * SecondsPerHour;

    /// <summary>The rank's experience in an hour of today.</summary>
    public string FormattedXPProduction =>
        campus.XpPerHourToday(ChallengeFloor, localOffsetData).ToString("N0", System.Globalization.CultureInfo.InvariantCulture);
    public float XPProductionBonus => campus.XpFactorToday;
    public bool HasXpBonus => XPProductionBonus > 1;

    /// <summary>What the campus adds to the strength of every character, in percent.</summary>
    public float CampusStatBonus => MathF.Round(campus.GetCampusStatBonus(localOffsetData) * 100, 3);

    /// <summary>The bonus as shown; 0 if it is smaller than 0.01.</summary>
    public float CampusStatBonusShown => MathF.Round(CampusStatBonus, 2);
    public bool ShowBonus => CampusStatBonus >= 0.001f;
    public float MilestoneProgress => campus.ProgressToNextMilestonePayout(localOffsetData);
    public bool MilestoneClaimable => MilestoneProgress >= 1;
    public List<CampusCampaign> ActiveCampaigns => campus.ActiveCampaigns;
    public bool ShouldShowEarningsPopup => campus.ShouldShowEarningsPopup && !IsCampusTutorialRunning;
    public bool CanSpawnLingeringCat => campus.CanSpawnLingeringCat;
    public bool IsCurrentPopup => popups.IsCurrentPopup(this);

    private float XPPerSecond => campus.XpPerSecond(ChallengeFloor, localOffsetData);

    /// <param name="onBuildingBuilt">Gets the name of the new building.</param>
    /// <param name="onLoot">Gets what students find.</param>
    public void Initialize(Action<string> onBuildingBuilt, Action<CampusLootViewModel, CancellationToken> onLoot)
    {
        (this.onBuildingBuilt, this.onLoot) = (onBuildingBuilt, onLoot);
        events.AddListener(UpdateConquestTower);
        events.InitializConquestDetailsAsync(force: false).Forget();
        Refresh();
        actualRankXp = CurrentRankXp = player.Exp;
        SetCampusOffsetXpFill();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        RestartTimeSimulation();
        Refresh();
    }

    public override void OnExited()
    {
        base.OnExited();
        incidentals.UnregisterListener(ReceiveHeroRankData);
        events.RemoveListener(UpdateConquestTower);
        network.Do(new CampusRequest { AdvanceTime = true }).ResponseHandling(ResponseHandling.None).FetchAsync<CampusResponse>().Forget();
        reminders.RemindOfCampus();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        (onLoot, onBuildingBuilt) = (null, null);
    }

    /// <summary>Updates everything after a change of the campus.</summary>
    public void Refresh()
    {
        UpdateCapitalInspiration();
        SetRecommendedButton();
        UpdateXpProduction();
        UpdateMilstoneProgress();
    }

    public void UpdateCapitalInspiration()
    {
        Capital = CampusUtils.AmountArrayToFormattedString(localCapital ?? campus.Capital, localCapitalIndex ?? campus.CapitalIndex, capLowest: true);
        Inspiration = CampusUtils.AmountArrayToFormattedString(campus.Inspiration, campus.InspirationIndex, capLowest: true);
    }

    public void UpdateXpProduction()
    {
        OnPropertyChanged(nameof(XPProduction));
        OnPropertyChanged(nameof(XPProductionBonus));
        OnPropertyChanged(nameof(HasXpBonus));
        OnPropertyChanged(nameof(FormattedXPProduction));
    }

    public void UpdateMilstoneProgress()
    {
        OnPropertyChanged(nameof(CampusStatBonus));
        OnPropertyChanged(nameof(CampusStatBonusShown));
        OnPropertyChanged(nameof(ShowBonus));
        OnPropertyChanged(nameof(MilestoneProgress));
        OnPropertyChanged(nameof(MilestoneClaimable));
    }

    public void OpenBuildView() => popups.ShowPopupOnTopAsync<CampusBuildView>(onBuildingBuilt).Forget();

    public void OpenClassFacilityView() => popups.ShowPopupOnTopAsync<CampusBuildingUpgradeView>().Forget();

    public void OpenReportListView() => popups.ShowPopupOnTopAsync<CampusReportsListView>().Forget();

    public void OpenMilestoneView() => popups.ShowPopupOnTopAsync<CampusMilestoneRewardView>().Forget();

    public void OpenBuildingView(CampusBuildingData data) => CampusDoors.Open(data.Name!, campus, popups);

    public void OpenCampView()
    {
        if (IsCampAvailable)
            popups.ShowPopupOnTopAsync<CampusCampView>().Forget();
        else
            popups.ShowWarningPopupOnTopForKeyAsync("CampingRequiredFloorError", args: [CampusUtils.FIRST_CAMP_FLOOR], waitForClose: true).Forget();
    }

    public void OpenArenaView()
    {
        if (!IsArenaAvailable)
            ArenaDoor.Explain(popups);
        else if (player.Cluster is not null && ExtraTutorialStatus >= (int)CampusExtraTutorialStatus.ArenaDone)
            popups.ShowPopupOnTopByAddressAsync("ArenaEntry").Forget();
        else
            viewMessenger.Send(new NavigateMessage("Arena", []));
    }

    public IEnumerable<string> BuildingNames => campus.AllBuildings.Select(static x => x.Name);

    public bool IsClassroom(string name) => campus.IsClassroom(name);

    public bool IsPlayroom(string name) => campus.IsPlayroom(name);

    public bool IsObject(string name) => campus.IsObject(name);

    public CampusClassroomData? DataForClassroom(string name) => campus.DataForClassroom(name);

    public CampusBuildingData? DataForPlayroom(string name) => campus.DataForPlayroom(name);

    public CampusBuildingData? DataForObject(string name) => campus.DataForObject(name);

    public int BuildingVisualLevel(string name) => campus.VisualLevelForBuilding(name, localOffsetData);

    public bool IsBuilt(string name) => campus.TryGetBuilt(name, out _);

    public int GetBuldingLevel(string name) => campus.TryGetBuilt(name, out var building) ? building!.Level : 0;

    public List<string> GetBuldingCharacters(string name) => [.. campus.DataForClassroom(name)?.AssignedMobs?.Keys ?? Enumerable.Empty<string>()];

    public List<string> AllOwnedCharacters() => characters.AllOwnedCharacters();

    public List<string> AllCharacters() => characters.AllCharacters();

    /// <summary>The classroom's earnings in ten seconds.</summary>
    public string RevenueForClassroomDisplay(string name) =>
        campus.DataForClassroom(name) is { } room ? campus.EarningsOfClassroom(name, room.Level, TeachersOf(name), SecondsOfCoin) : "0";

    public string RevenueForPlayroomDisplay(string name) =>
        campus.DataForPlayroom(name) is { } room ? campus.EarningsOfPlayroom(name, room.Level, SecondsOfCoin) : "0";

    public float XpForClassroomDisplay(string name) => Math.Max(1, XPPerSecond * SecondsOfCoin / Math.Max(1, campus.AllClassroomData.Count()));

    public void RegisterIncidentalListener(IncidentalListener listener) => incidentals.RegisterListener(listener);

    public void UnregisterIncidentalListener(IncidentalListener listener) => incidentals.UnregisterListener(listener);

    public void BlockInput() => input.SetBlock(InputBlock);

    public void UnblockInput() => input.RemoveBlock(InputBlock);

    /// <summary>The factor by which the teachers increase the classroom's funds.</summary>
    private float TeachersOf(string classroom)
    {
        var people = (campus.DataForClassroom(classroom)?.AssignedMobs?.Values.AsEnumerable() ?? [])
            .Select(x => inventory.TryGetMonster(x, out var mob) ? mob : null).OfType<Brindle.Battle.MonsterInstance>().ToList();
        people.ForEach(x => x.CacheSingleton(catalogues.GetProvider<Brindle.Battle.Monster>()));
        return ClientCampus.ScalorForClassroomMonsters(people);
    }
}

/// <summary>Opens the screen of a building, which depends on its kind.</summary>
internal static class CampusDoors
{
    public static void Open(string name, CampusService campus, IPopupFactory popups)
    {
        if (campus.IsClassroom(name))
            popups.ShowPopupOnTopAsync<CampusClassroomView>(name).Forget();
        else if (campus.IsPlayroom(name))
            popups.ShowPopupOnTopAsync<CampusPlayroomView>(name).Forget();
        else if (campus.IsObject(name))
            popups.ShowPopupOnTopAsync<CampusObjectView>(name).Forget();
    }
}
