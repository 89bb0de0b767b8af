using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class MissionViewModel(MissionService missionService) : VisualViewModelBase, IRecipient<LoginRefreshedMessage>
{
    [ObservableProperty] private Task<List<DailyMissionClient>?>? dailyMissionsAsync;
    [ObservableProperty] private Task<List<DailyMissionClient>?>? dailyIAPMissionsAsync;
    [ObservableProperty] private Task<List<LifetimeMissionClient>?>? lifetimeMissionsAsync;
    [ObservableProperty] private Task<List<PackagePayout>?>? highActivityAsync;
    [ObservableProperty] private List<LimitedMissionPageClient>? limitedMissionsPages;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long missionPointsToday;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long highActivityGoal;
    [ObservableProperty] private long dailyMissionsReset;
    [ObservableProperty] private long dailyIAPMissionsReset;
    [ObservableProperty] private float highActivityProgressNormalized;
    [ObservableProperty] private List<DailyMissionClient> dailyMissionActivityPoints = [];

    private bool isExited;

    public MissionService MissionService => missionService;
    public long HighActivityMissionPointsToday => Math.Clamp(MissionPointsToday, 0, HighActivityGoal);
    public bool CanClaimDailyNotificationBubble => missionService.CanClaimAllDaily || missionService.CanClaimActivityPoints || missionService.CanClaimHighActivity;
    public bool CanClaimLifetimeNotificationBubble => missionService.CanClaimAllLifetime;
    public bool CanClaimDailyIAPNotificationBubble => missionService.CanClaimAllDailyIAP;

    /// <summary>One of the presents along the bar can be opened.</summary>
    public bool IsPresentWaiting => missionService.CanClaimActivityPoints || missionService.CanClaimHighActivity;

    /// <summary>The moon on the bar has a present that is still to be earned.</summary>
    public bool IsMoonAhead => !IsPresentWaiting && missionService.HasActiveHighActivity;

    /// <summary>The second list of the day has something in it.</summary>
    public bool HasDailyIAPMissions => missionService.DailyIAPMissions is { Count: > 0 };

    /// <summary>The lists show that they load until the missions of today are there. They end without rows when those can't be had.</summary>
    /// <param name="force">Has the bar of points built anew.</param>
    public async Task ListMissionsAsync(bool force)
    {
        missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
        var (daily, iap, lifetime, high) = (
            new TaskCompletionSource<List<DailyMissionClient>?>(), new TaskCompletionSource<List<DailyMissionClient>?>(),
            new TaskCompletionSource<List<LifetimeMissionClient>?>(), new TaskCompletionSource<List<PackagePayout>?>());
        (DailyMissionsAsync, DailyIAPMissionsAsync, LifetimeMissionsAsync, HighActivityAsync) = (daily.Task, iap.Task, lifetime.Task, high.Task);
        try
        {
            await missionService.InitializeAsync();
        }
        finally
        {
            iap.SetResult(missionService.DailyIAPMissions);
            daily.SetResult(missionService.DailyMissions);
            lifetime.SetResult(missionService.LifetimeMissions);
            high.SetResult(missionService.HighActivityRewards);
            UpdateObservablesFromMissionsClient(force);
            missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
            if (!isExited)
                missionService.OnMissionsChanged += MissionService_OnMissionsChanged;
            RaiseDots();
        }
    }

    public override void OnEntered()
    {
        base.OnEntered();
        viewMessenger.Register(this);
    }

    /// <summary>A new day has new missions.</summary>
    public void Receive(LoginRefreshedMessage message) => ListMissionsAsync(force: true).Forget();

    public override void OnReturned()
    {
        base.OnReturned();
        ListMissionsAsync(force: true).Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        isExited = true;
        missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
    }

    [RelayCommand(CanExecute = nameof(CanClaimAllDaily))]
    private Task ClaimAllDaily() => missionService.ClaimAllDailyMissionsAsync();

    private bool CanClaimAllDaily() => missionService.CanClaimAllDaily;

    /// <summary>The server's error has been shown already.</summary>
    [RelayCommand]
    private void OnClaimedNetworkFailure() { }

    private void MissionService_OnMissionsChanged()
    {
        DailyMissionsAsync = Task.FromResult(missionService.DailyMissions);
        DailyIAPMissionsAsync = Task.FromResult(missionService.DailyIAPMissions);
        LifetimeMissionsAsync = Task.FromResult(missionService.LifetimeMissions);
        HighActivityAsync = Task.FromResult(missionService.HighActivityRewards);
        UpdateObservablesFromMissionsClient(force: false);
        RaiseDots();
    }

    private void RaiseDots()
    {
        OnPropertyChanged(nameof(CanClaimDailyNotificationBubble));
        OnPropertyChanged(nameof(CanClaimLifetimeNotificationBubble));
        OnPropertyChanged(nameof(CanClaimDailyIAPNotificationBubble));
        OnPropertyChanged(nameof(HasDailyIAPMissions));
        OnPropertyChanged(nameof(IsPresentWaiting));
        OnPropertyChanged(nameof(IsMoonAhead));
        ClaimAllDailyCommand.NotifyCanExecuteChanged();
    }

    private void UpdateObservablesFromMissionsClient(bool force)
    {
        var points = missionService.DailyMissionsActivityPoints ?? [];
        if (force && ReferenceEquals(points, DailyMissionActivityPoints))
            OnPropertyChanged(nameof(DailyMissionActivityPoints));
        DailyMissionActivityPoints = points;
        LimitedMissionsPages = missionService.LimitedMissionsPages;
        MissionPointsToday = missionService.MissionPointsToday;
        (DailyMissionsReset, DailyIAPMissionsReset) = (missionService.MissionsClient?.NextDaily ?? 0, missionService.MissionsClient?.NextIAPReset ?? 0);
        HighActivityGoal = MissionService.HighActivityGoal;
        HighActivityProgressNormalized = (float)MissionPointsToday / HighActivityGoal;
    }
}

/// <summary>Everything that the player is asked to do, and what it brings.</summary>
/// <remarks>User objects: the name of the tab to begin with.</remarks>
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

    /// <summary>Busy days are shown with the missions of the day.</summary>
    public void SelectTabByName(string name)
    {
        wantedTab = name;
        TabsGroupSelection.Select(TabsGroupSelection.Find(x => x.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) ?? (name == "HighActivity" ? DailyTab : null));
    }

    /// <summary>Limited missions get their tabs after the screen stands.</summary>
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
