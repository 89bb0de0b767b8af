using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells at home what to do next. A press claims what is done, and else leads there.</summary>
public sealed class MissionGuide : ObservableComponent
{
    [Inject] private MissionService missions = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    public bool HasNext => missions.NextMissionClient is not null;
    public bool IsClaimable => missions.NextMissionStats.IsClaimable;
    public long Progress => missions.NextMissionStats.Progress;
    public long Goal => missions.NextMissionStats.Goal;

    public string DescriptionKey => missions.NextMissionClient switch
    {
        DailyMissionClient mission => mission.Description,
        LifetimeMissionClient mission => mission.Description,
        _ => "",
    };

    /// <summary>A mission without a way of its own is shown among the others.</summary>
    [Wired]
    public void Follow()
    {
        if (IsClaimable)
            missions.ClaimNextMission();
        else if (missions.CanGotoNextMission)
            missions.GotoNextMission();
        else
            MissionView.Show(popupFactory);
    }

    protected override void OnEnabled()
    {
        missions.OnMissionsChanged += Show;
        missions.StartFetching();
        Show();
    }

    protected override void OnDisabled() => missions.OnMissionsChanged -= Show;

    private void Show()
    {
        OnPropertyChanged(nameof(HasNext));
        OnPropertyChanged(nameof(IsClaimable));
        OnPropertyChanged(nameof(Progress));
        OnPropertyChanged(nameof(Goal));
        OnPropertyChanged(nameof(DescriptionKey));
    }
}
