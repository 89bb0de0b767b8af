using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Whether arena and war keep their team while the main one changes.</summary>
public sealed class AdvancedSettingsView : UICanvasComponentView<AdvancedSettingsViewModel>
{
    [Authored] private SwitchToggle arenaToggle = null!;
    [Authored] private SwitchToggle warToggle = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public async Task DoSave()
    {
        if (await ViewModel.SaveAsync(arenaToggle.IsOn, warToggle.IsOn))
            await popups.CloseThisPopupAsync(this);
        else
            ShowSwitches();
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ShowSwitches();

    protected override async Task OnFetchViewDataAsync()
    {
        if (await ViewModel.LoadAsync() && !IsDestroyed)
            ShowSwitches();
    }

    private void ShowSwitches()
    {
        arenaToggle.SetToggleStart(ViewModel.ArenaKeepsItsTeam);
        warToggle.SetToggleStart(ViewModel.WarKeepsItsTeam);
    }
}
