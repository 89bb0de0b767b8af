using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many tasks wait for being collected.</summary>
public sealed class ReadyTasks : ObservableComponent
{
    [Inject] private MissionService missions = null!;
    private int count;

    public int Count { get => count; private set => SetProperty(ref count, value); }

    protected override void OnEnabled()
    {
        missions.OnMissionsChanged += Show;
        Show();
    }

    protected override void OnDisabled() => missions.OnMissionsChanged -= Show;

    private void Show() => Count = missions.BuildClaimableDailyMissions().Count + missions.BuildClaimableLifetimeMissions().Count;
}
