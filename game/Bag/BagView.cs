/*
 * Shows the bag and keeps its auto-sell toggle in step with the view model, whose AutoSell holds
 * the setting.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class BagView : UICanvasComponentView<BagViewModel>, IComesBack
{
    [Authored] private SwitchToggle autoSell = null!;

    public string OwnPath => "Home/Bag";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void SetAutoSell(bool isOn) => ViewModel.AutoSell = isOn;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize();
        // Read after Initialize, so that the toggle starts from the initialized model's value.
        autoSell.SetToggleStart(ViewModel.AutoSell);
    }
}
