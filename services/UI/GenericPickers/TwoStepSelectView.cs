using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Returns the choice to the screen that opened it, and changes nothing itself.</summary>
public abstract class TwoStepSelectView<ViewModelT, T> : UICanvasComponentView<ViewModelT> where ViewModelT : TwoStepSelectViewModel<T> where T : class
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected IPopupFactory Popups { get; private set; } = null!;

    [Inject]
    public void Constructor(IPopupFactory popups) => Popups = popups;

    /// <summary>Enter on the marked row leads to the button that confirms it.</summary>
    [Wired]
    public void DoSelect(int index)
    {
        var confirm = index == ViewModel.SelectedIndex ? SceneObject.GetComponentsInChildren<Button>().Find(static x => x.Name == "Confirm") : null;
        if (confirm is { IsInteractable: true } && Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.WalkTo(confirm.SceneObject);
        else
            ViewModel.DoSelect(index);
    }

    [Wired]
    public void Save() => ViewModel.Save();

    [Wired]
    public void SaveAndExit()
    {
        ViewModel.Save();
        Popups.CloseThisPopupAsync(this).Forget();
    }
}
