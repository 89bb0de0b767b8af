/*
 * Holds what the missions screen binds to: three lists as tasks, the pages of limited missions,
 * the reset times, and flags for the notification bubbles. ListMissionsAsync of the base class
 * calls ShowLists before the load and Update after it; until the player leaves, a change raised by
 * MissionService runs both again. A refreshed login starts the same load with force.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class MissionViewModel(MissionService missionService) : MissionsViewModelBase(missionService), IRecipient<LoginRefreshedMessage>
{
    [ObservableProperty] private Task<List<DailyMissionClient>?>? dailyMissionsAsync;
    [ObservableProperty] private Task<List<DailyMissionClient>?>? dailyIAPMissionsAsync;
    [ObservableProperty] private Task<List<LifetimeMissionClient>?>? lifetimeMissionsAsync;
    [ObservableProperty] private List<LimitedMissionPageClient>? limitedMissionsPages;
    /// <summary>
    /// Stays 0 while the service has no MissionsClient, so 0 means that no reset time is known.
    /// </summary>
    [ObservableProperty] private long dailyMissionsReset;
    [ObservableProperty] private long dailyIAPMissionsReset;

    /// <summary>
    /// Computed from the service on each read and stored nowhere, so bindings learn of a change
    /// only through the notifications in Update. A new flag of this kind needs its own line there.
    /// </summary>
    public bool CanClaimDailyNotificationBubble => MissionService.CanClaimAllDaily || IsPresentWaiting;
    public bool CanClaimLifetimeNotificationBubble => MissionService.CanClaimAllLifetime;
    public bool CanClaimDailyIAPNotificationBubble => MissionService.CanClaimAllDailyIAP;

    /// <summary>Whether a reward along the bar can be claimed.</summary>
    public bool IsPresentWaiting => MissionService.CanClaimActivityPoints || MissionService.CanClaimHighActivity;

    /// <summary>Whether today's reward for busy days is still to be earned.</summary>
    public bool IsMoonAhead => !IsPresentWaiting && MissionService.HasActiveHighActivity && MissionService.MissionPointsToday < MissionService.HighActivityGoal;

    /// <summary>Whether the second list of the day has any missions.</summary>
    public bool HasDailyIAPMissions => MissionService.DailyIAPMissions is { Count: > 0 };

    public override void OnEntered()
    {
        base.OnEntered();
        viewMessenger.Register(this);
    }

    /// <summary>Loads the missions of a new day.</summary>
    public void Receive(LoginRefreshedMessage message) => ListMissionsAsync(force: true).Forget();

    [RelayCommand(CanExecute = nameof(CanClaimAllDaily))]
    private Task ClaimAllDaily() => MissionService.ClaimAllDailyMissionsAsync();

    private bool CanClaimAllDaily() => MissionService.CanClaimAllDaily;

    /// <summary>Does nothing, since the player has seen the error.</summary>
    [RelayCommand]
    private void OnClaimedNetworkFailure() { }

    /// <summary>
    /// Each list is read by a lambda after the load has ended; passing the list itself would bind
    /// the one from before the load. When the load is already complete, as after a change in the
    /// service, the tasks are finished at once.
    /// </summary>
    protected override void ShowLists(Task loading)
    {
        DailyMissionsAsync = ReadAfter(loading, () => MissionService.DailyMissions);
        DailyIAPMissionsAsync = ReadAfter(loading, () => MissionService.DailyIAPMissions);
        LifetimeMissionsAsync = ReadAfter(loading, () => MissionService.LifetimeMissions);
        base.ShowLists(loading);
    }

    protected override void Update(bool force)
    {
        base.Update(force);
        // The setter raises a change only when the service holds another list object.
        LimitedMissionsPages = MissionService.LimitedMissionsPages;
        (DailyMissionsReset, DailyIAPMissionsReset) = (MissionService.MissionsClient?.NextDaily ?? 0, MissionService.MissionsClient?.NextIAPReset ?? 0);
        OnPropertyChanged(nameof(CanClaimDailyNotificationBubble));
        OnPropertyChanged(nameof(CanClaimLifetimeNotificationBubble));
        OnPropertyChanged(nameof(CanClaimDailyIAPNotificationBubble));
        OnPropertyChanged(nameof(HasDailyIAPMissions));
        OnPropertyChanged(nameof(IsPresentWaiting));
        OnPropertyChanged(nameof(IsMoonAhead));
        // Buttons ask CanClaimAllDaily again when this is raised; without it they would keep their
        // state from before the change.
        ClaimAllDailyCommand.NotifyCanExecuteChanged();
    }
}
