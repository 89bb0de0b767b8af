using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class HighActivityViewModel(MissionService missionService) : VisualViewModelBase
{
    [ObservableProperty] private Task<List<PackagePayout>?>? highActivityAsync;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long missionPointsToday;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long highActivityGoal;

    /// <summary>When the track ends.</summary>
    [ObservableProperty] private long highActivityCountdown;
    [ObservableProperty] private float highActivityProgressNormalized;
    [ObservableProperty] private List<DailyMissionClient> dailyMissionActivityPoints = [];

    private bool isExited;

    public MissionService MissionService => missionService;

    /// <summary>Nothing is left to win before the next track.</summary>
    public bool IsAllOpen => missionService is { HighActivityRewards.Count: > 0, HasActiveHighActivity: false };

    /// <summary>A present can be opened before today's points are there: then it is that of an earlier day.</summary>
    public string HintKey => IsAllOpen ? "MissionsBusyDaysOver"
        : missionService.CanClaimHighActivity && MissionPointsToday < MissionService.HighActivityGoal ? "MissionsBusyDaysEarlier"
        : "MissionsBusyDaysHint";

    public long HighActivityMissionPointsToday => Math.Clamp(MissionPointsToday, 0, HighActivityGoal);

    public async Task ListMissionsAsync()
    {
        missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
        var rewards = new TaskCompletionSource<List<PackagePayout>?>();
        HighActivityAsync = rewards.Task;
        try
        {
            await missionService.InitializeAsync();
        }
        finally
        {
            rewards.SetResult(missionService.HighActivityRewards);
            UpdateObservables();
            missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
            if (!isExited)
                missionService.OnMissionsChanged += MissionService_OnMissionsChanged;
        }
    }

    public override void OnReturned()
    {
        base.OnReturned();
        ListMissionsAsync().Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        isExited = true;
        missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
    }

    private void MissionService_OnMissionsChanged()
    {
        HighActivityAsync = Task.FromResult(missionService.HighActivityRewards);
        UpdateObservables();
    }

    private void UpdateObservables()
    {
        DailyMissionActivityPoints = missionService.DailyMissionsActivityPoints ?? [];
        (MissionPointsToday, HighActivityCountdown, HighActivityGoal) = (missionService.MissionPointsToday, missionService.HighActivityEnd, MissionService.HighActivityGoal);
        HighActivityProgressNormalized = (float)MissionPointsToday / HighActivityGoal;
        OnPropertyChanged(nameof(IsAllOpen));
        OnPropertyChanged(nameof(HintKey));
    }
}

/// <summary>The presents for busy days.</summary>
public sealed class HighActivityView : UICanvasComponentView<HighActivityViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override Task OnFetchViewDataAsync()
    {
        ViewModel.ListMissionsAsync().Forget();
        return Task.CompletedTask;
    }
}
