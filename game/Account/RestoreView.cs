using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class RestoreView : UICanvasComponentView<RestoreViewModel>
{
    [Authored] private string hiddenCode = "********";
    [Authored] private TextField inputField = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void ToggleRCode()
    {
        if (ViewModel.IsShown)
            ViewModel.CancelShowRCode();
        else
            ViewModel.ShowRCode();
    }

    [Wired]
    public void CopyRCodeToClipBoard() => ViewModel.CopyRCodeToClipBoard();

    [Wired]
    public void OnTyped(string text) => ViewModel.IsTyped = !string.IsNullOrWhiteSpace(text);

    [Wired]
    public void DoRestore() => ViewModel.DoRestore(inputField.Text).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(hiddenCode);
}
