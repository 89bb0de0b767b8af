using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the floor to show first; by default the highest.</remarks>
public sealed class InvestigationConquestTowerView : UICanvasComponentView<InvestigationConquestTowerViewModel>
{
    [Authored] private GridView m_Floors = null!;

    private long? firstFloor;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoOpenRecharge() => ViewModel.OpenRecharge();

    protected override void OnViewInitialize(object?[]? userObjects) => firstFloor = userObjects?.FirstOrDefault() as long?;

    protected override async Task OnFetchViewDataAsync()
    {
        if (firstFloor is null || ViewModel.FloorsRequestAsync is not { } request)
            return;
        var row = (await request).FindIndex(x => x.Floor == firstFloor);
        await Wait.NextFrame();
        await m_Floors.ScrollToAsync(row, 0, 0, time: 0);
    }
}
