using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class HighActivityViewModel(MissionService missionService) : MissionsViewModelBase(missionService)
{
    /// <summary>When the track ends.</summary>
    [ObservableProperty] private long highActivityCountdown;

    /// <summary>Nothing is left to win before the next track.</summary>
    public bool IsAllOpen => MissionService is { HighActivityRewards.Count: > 0, HasActiveHighActivity: false };

    /// <summary>A present that can be opened before today's points have been earned is that of an earlier day.</summary>
    public string HintKey => IsAllOpen ? "MissionsBusyDaysOver"
        : MissionService.CanClaimHighActivity && MissionPointsToday < MissionService.HighActivityGoal ? "MissionsBusyDaysEarlier"
        : "MissionsBusyDaysHint";

    protected override void Update(bool force)
    {
        base.Update(force);
        HighActivityCountdown = MissionService.HighActivityEnd;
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
        ViewModel.ListMissionsAsync(force: false).Forget();
        return Task.CompletedTask;
    }
}
