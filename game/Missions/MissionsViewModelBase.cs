using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Loads the missions for a screen, and follows their changes until the player leaves it.</summary>
public abstract partial class MissionsViewModelBase(MissionService missionService) : VisualViewModelBase
{
    [ObservableProperty] private Task<List<PackagePayout>?>? highActivityAsync;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long missionPointsToday;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HighActivityMissionPointsToday))] private long highActivityGoal;
    [ObservableProperty] private float highActivityProgressNormalized;
    [ObservableProperty] private List<DailyMissionClient> dailyMissionActivityPoints = [];

    public MissionService MissionService => missionService;
    public long HighActivityMissionPointsToday => Math.Clamp(MissionPointsToday, 0, HighActivityGoal);

    /// <summary>Lists show that they load until today's missions have come. When those can't be had, the lists end without rows.</summary>
    /// <param name="force">Builds the bar of points anew even when its missions are the same.</param>
    public async Task ListMissionsAsync(bool force)
    {
        missionService.OnMissionsChanged -= ShowChanges;
        var loading = new TaskCompletionSource();
        ShowLists(loading.Task);
        try
        {
            await missionService.InitializeAsync();
        }
        finally
        {
            loading.SetResult();
            Update(force);
            missionService.OnMissionsChanged -= ShowChanges;
            if (!Leaving.IsCancellationRequested)
                missionService.OnMissionsChanged += ShowChanges;
        }
    }

    public override void OnReturned()
    {
        base.OnReturned();
        ListMissionsAsync(force: true).Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        missionService.OnMissionsChanged -= ShowChanges;
    }

    /// <summary>Binds every list of the screen to missions that are there once <paramref name="loading"/> has ended.</summary>
    protected virtual void ShowLists(Task loading) => HighActivityAsync = ReadAfter(loading, () => missionService.HighActivityRewards);

    protected virtual void Update(bool force)
    {
        var points = missionService.DailyMissionsActivityPoints ?? [];
        if (force && ReferenceEquals(points, DailyMissionActivityPoints))
            OnPropertyChanged(nameof(DailyMissionActivityPoints));
        DailyMissionActivityPoints = points;
        (MissionPointsToday, HighActivityGoal) = (missionService.MissionPointsToday, MissionService.HighActivityGoal);
        HighActivityProgressNormalized = (float)MissionPointsToday / HighActivityGoal;
    }

    protected static async Task<T> ReadAfter<T>(Task loading, Func<T> read)
    {
        await loading;
        return read();
    }

    private void ShowChanges()
    {
        ShowLists(Task.CompletedTask);
        Update(force: false);
    }
}
