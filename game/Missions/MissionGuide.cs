using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the next mission on the home screen. A press claims a finished mission, and otherwise opens the screen where it is done.</summary>
public sealed class MissionGuide : ObservableComponent
{
    [Inject] private MissionService missions = null!;
    [Inject] private IPopupFactory popupFactory = null!;
    private VisualViewBase? home;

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

    /// <summary>Opens the list of missions if the mission has no screen of its own.</summary>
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
        home = GetComponentInParent<VisualViewBase>();
        home?.OnViewReturnEvent += Choose;
        missions.StartFetching();
        Choose();
    }

    protected override void OnDisabled()
    {
        missions.OnMissionsChanged -= Show;
        home?.OnViewReturnEvent -= Choose;
    }

    private void Choose()
    {
        missions.ChooseNextMission();
        Show();
    }

    private void Show()
    {
        OnPropertyChanged(nameof(HasNext));
        OnPropertyChanged(nameof(IsClaimable));
        OnPropertyChanged(nameof(Progress));
        OnPropertyChanged(nameof(Goal));
        OnPropertyChanged(nameof(DescriptionKey));
    }
}
