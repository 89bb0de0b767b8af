using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The page behind one of the tabs made by <see cref="LimitedMissionClientPageTabsAndContentProvider"/>.</summary>
public sealed class LimitedMissionTabPage : ObservableComponent
{
    [Inject] private MissionService missions = null!;

    [Authored] private LimitedMissionsClientContentProvider list = null!;
    private LimitedMissionPageClient? page;
    private Task<List<LimitedMissionClient>>? missionsAsync;

    /// <summary>The red dot on the page's tab.</summary>
    public NotificationDot? Dot { get; set; }
    public LimitedMissionPageClient? Page { get => page; private set => SetProperty(ref page, value); }
    public Task<List<LimitedMissionClient>>? MissionsAsync { get => missionsAsync; private set => SetProperty(ref missionsAsync, value); }
    public long Stop => Page?.Stop ?? 0;
    public string DescriptionKey => Page?.Description ?? "";

    /// <summary>The picture of the page's stand, the same as among the specials.</summary>
    public string StandAddress => IsOfRaids ? "StandRaid" : "StandWeek";
    public string PlaceAddress => IsOfRaids ? "uibg_rooftops" : "uibg_canal";
    private bool IsOfRaids => Page?.Popup == "House?Raid";

    public void Show(LimitedMissionPageClient shown)
    {
        Page = shown;
        MissionsAsync = Task.FromResult(shown.Missions?.Values.OrderBy(static x => x.Goal).ToList() ?? []);
        OnPropertyChanged(nameof(Stop));
        OnPropertyChanged(nameof(DescriptionKey));
        OnPropertyChanged(nameof(StandAddress));
        OnPropertyChanged(nameof(PlaceAddress));
        Dot?.OverrideVisible = missions.IsAnyClaimable(shown);
        if (IsActiveAndEnabled)
            AnimateAsync().Forget();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        missions.OnMissionsChanged += Follow;
    }

    protected override void OnEnabled() => AnimateAsync().Forget();

    protected override void OnDestroyed()
    {
        missions.OnMissionsChanged -= Follow;
        base.OnDestroyed();
    }

    private async Task AnimateAsync()
    {
        await Wait.Frames(2, DestroyToken);
        list.StartProgressAnimation();
        await list.ScrollToClearedMissionIndexAsync();
    }

    private void Follow()
    {
        if (missions.GetLimitedMissionPage(Page?.Name) is { } now)
            Show(now);
    }
}
