using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows all missions and their rewards.</summary>
/// <remarks>User object: the name of the tab to open first.</remarks>
public sealed class MissionView : UICanvasComponentView<MissionViewModel>, IComesBack
{
    [Authored] private TabGroupSelection TabsGroupSelection = null!;
    [Authored] private Tab DailyTab = null!;
    [Authored] private Tab LifetimeTab = null!;
    [Authored] private Tab DailyIAPTab = null!;

    private string wantedTab = "";

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<MissionView>().Forget();

    public string OwnPath => $"Home/Missions?{TabsGroupSelection.Current?.Name}";

    /// <summary>Opens a tab. The steps of busy days are on that of the day's missions.</summary>
    public void SelectTabByName(string name)
    {
        wantedTab = name;
        TabsGroupSelection.Select(TabsGroupSelection.Find(x => x.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
            ?? (name == "HighActivity" ? DailyTab : null));
    }

    /// <summary>Opens the requested tab as soon as it exists, since tabs of limited missions are added later.</summary>
    public void OnTabAdded(Tab tab)
    {
        if (tab.Name == wantedTab)
            TabsGroupSelection.Select(tab);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserStringOrDefault(userObjects, 0) is { Length: > 0 } name)
            SelectTabByName(name);
        else if (TabOfNextMission() is { } tab)
            TabsGroupSelection.Select(tab);
    }

    protected override void OnViewReload(object?[]? userObjects)
    {
        if (GetUserStringOrDefault(userObjects, 0) is { Length: > 0 } name)
            SelectTabByName(name);
    }

    protected override Task OnFetchViewDataAsync()
    {
        ViewModel.ListMissionsAsync(force: false).Forget();
        return Task.CompletedTask;
    }

    private Tab? TabOfNextMission()
    {
        var missions = ViewModel.MissionService;
        if (missions.DailyIAPMissions?.Exists(missions.IsClaimable) == true)
            return DailyIAPTab;
        return missions.NextMissionClient switch
        {
            DailyMissionClient => DailyTab,
            LifetimeMissionClient => LifetimeTab,
            _ => null,
        };
    }
}
