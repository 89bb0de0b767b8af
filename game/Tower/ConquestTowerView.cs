using System.ComponentModel;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: whether the player is looking for a thing that is found here.</remarks>
public sealed class ConquestTowerView : UICanvasComponentView<ConquestTowerViewModel>
{
    /// <summary>Contains the map, which each section has of its own.</summary>
    [Authored] private RectTransform m_MapParent = null!;
    [Authored] private InvestigateFloorsDetailsListContentProviderAsync m_LatestFloors = null!;

    [Authored] private Icon m_NextIcon = null!;

    [Inject] private IPopupFactory popups = null!;
    [Inject] private TowerService tower = null!;
    [Inject] private SoughtThing search = null!;

    private ConquestTowerMap? map;
    private string? shownSection;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public bool IsPlayingRhythm => ViewModel.IsPlayingRhythm;

    public ConquestTowerMap? Map => map;

    [Wired]
    public void DoChallenge()
    {
        if (!ViewModel.CanChallenge)
            return;
        // At the top nobody waits behind a door.
        if (!ViewModel.IsDone)
            map?.HideMarker();
        ViewModel.DoNextConquestAsync().Forget();
    }

    /// <summary>Starts the fight for the next floor, or opens the investigations of one that is won.</summary>
    public async Task GoToAsync(int floor)
    {
        if (floor > ViewModel.NextChallengeFloor)
            ExplainLock();
        else if (floor == ViewModel.NextChallengeFloor)
            DoChallenge();
        else if (await ViewModel.FindFloorAsync(floor) is { } won)
            m_LatestFloors.ShowSettings(won);
    }

    /// <summary>Opens the investigations at the floors of this section.</summary>
    public void ShowSection(TowerSection section)
    {
        if (section.IsLocked)
            ExplainLock();
        else
            popups.ShowPopupOnTopAsync<InvestigationConquestTowerView>(section.EndFloor).Forget();
    }

    [Wired]
    public void DoShowEnemy() => ViewModel.ShowEnemy();

    [Wired]
    public void DoShowInvestigations() => popups.ShowPopupOnTopAsync<InvestigationConquestTowerView>().Forget();

    [Wired]
    public void DoShowSongs() => popups.ShowPopupOnTopByAddressAsync("RhythmStageSelect").Forget();

    [Wired]
    public void DoShowRankings() => popups.ShowPopupOnTopByAddressAsync("Rankings", "TowerProgress").Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.PropertyChanged += OnChanged;
        ViewModel.Initialize();
        ShowSought(userObjects);
    }

    protected override void OnViewReload(object?[]? userObjects) => ShowSought(userObjects);

    protected override void OnViewReturn()
    {
        base.OnViewReturn();
        map?.BringMarkerBack();
    }

    protected override void OnDestroyed()
    {
        if (ViewModel is not null)
            ViewModel.PropertyChanged -= OnChanged;
        base.OnDestroyed();
    }

    private void ShowSought(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<bool>(userObjects, 0) && search.Take() is { } sought)
            ShowFloorWithAsync(sought).Forget();
    }

    private async Task ShowFloorWithAsync(string sought)
    {
        if (await tower.GetInvestigationFloorFor(sought) is { } floor && !IsExited)
            m_LatestFloors.ShowSettings(floor);
    }

    private void ExplainLock() => popups.ShowWarningPopupOnTopAsync("UI/LockedTitle", "UI/TowerOneByOne", args: [ViewModel.NextChallengeFloor]).Forget();

    private void OnChanged(object? sender, PropertyChangedEventArgs e)
    {
        if (e.PropertyName == nameof(ConquestTowerViewModel.MapData))
            ShowMapAsync().Forget();
        else if (e.PropertyName == nameof(ConquestTowerViewModel.CanChallenge) && ViewModel.CanChallenge)
            map?.BringMarkerBack();
        else if (e.PropertyName == nameof(ConquestTowerViewModel.NextStageType))
            m_NextIcon.IconName = ViewModel.IsManualStage ? "duel" : ViewModel.IsRhythmStage ? "music" : "stairs";
    }

    private async Task ShowMapAsync()
    {
        if (ViewModel.MapData is not { } data)
            return;
        if (shownSection != data.Config.Name)
        {
            shownSection = data.Config.Name;
            var template = await ViewModel.LoadAssetAssetAsync<SceneObject>(data.Config.MapAddress);
            // The player may have reached another section or left the screen meanwhile.
            if (template is null || IsExited || shownSection != data.Config.Name)
                return;
            map?.SceneObject.Destroy();
            map = ViewModel.InstantiatorBuild(template).SetParent(m_MapParent, false).Instantiate()!.GetComponent<ConquestTowerMap>()!;
        }
        if (map is not null && ViewModel.MapData is { } latest)
            map.Show(latest, ViewModel.RequiredFloors);
    }
}
