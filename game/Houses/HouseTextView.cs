using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public abstract class HouseTextView<T> : UICanvasComponentView<T>, IHouseRoom, IVisualCanvasBackButtonOverride where T : HouseTextViewModel
{
    [Authored] private TextField textInput = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => Fill();

    /// <summary>Focuses again, since a popup clears the selection.</summary>
    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (ViewModel.Editing)
            textInput.Focus();
    }

    [Wired]
    public void OnTextChange() => ViewModel.CurrentLength = textInput.Text.Length;

    [Wired]
    public void DoEdit()
    {
        Fill();
        ViewModel.Editing = true;
        textInput.Focus();
    }

    /// <summary>Puts the stored text back and keeps the noticeboard open.</summary>
    [Wired]
    public void DoCancelEdit()
    {
        ViewModel.Editing = false;
        Fill();
    }

    [Wired]
    public async Task DoSave() => await ViewModel.SaveAsync(textInput.Text);

    [Wired]
    public async Task DoClose()
    {
        if (await ViewModel.MayDiscardAsync(textInput.Text))
            await popups.CloseThisPopupAsync(this);
    }

    public void GoBack() => DoClose().Forget();

    private void Fill()
    {
        (textInput.Text, textInput.CaretPosition) = (ViewModel.Current, ViewModel.Current.Length);
        OnTextChange();
    }
}
