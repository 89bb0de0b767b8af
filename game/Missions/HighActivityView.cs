using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class HighActivityViewModel(MissionService missionService) : MissionsViewModelBase(missionService)
{
    /// <summary>Time until the track ends.</summary>
    [ObservableProperty] private long highActivityCountdown;

    /// <summary>Whether all rewards of this track have been claimed.</summary>
    public bool IsAllOpen => MissionService is { HighActivityRewards.Count: > 0, HasActiveHighActivity: false };

    /// <summary>The text below the list. A reward that can be claimed before today's points have been earned belongs to an earlier day.</summary>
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

/// <summary>Shows the rewards for busy days.</summary>
public sealed class HighActivityView : UICanvasComponentView<HighActivityViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override Task OnFetchViewDataAsync()
    {
        ViewModel.ListMissionsAsync(force: false).Forget();
        return Task.CompletedTask;
    }
}
