using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks for the name that others see, and for the one by which stories call the player.</summary>
/// <remarks>User objects: a map in which "DontSubmit" may be true.</remarks>
public sealed class TutorialNamesTextInputView : UICanvasComponentView<TutorialNamesTextInputViewModel>
{
    [Authored] private TextField userNameInput = null!;
    [Authored] private TextField characterNameInput = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public override bool PreventGlobalBackInput() => true;

    /// <summary>Ends when the names are written down.</summary>
    public static async Task AskAsync(IPopupFactory popups)
    {
        if (await popups.ShowPopupOnTopAsync<TutorialNamesTextInputView>() is { } names)
            await names.WaitForExitAsync();
    }

    [Wired]
    public void DoSetNames() => ViewModel.SetNamesAsync().Forget();

    /// <summary>Moves the focus to the field that is still empty.</summary>
    [Wired]
    public void AskForMissing() => (userNameInput.Text.Trim().Length == 0 ? userNameInput : characterNameInput).Focus();

    [Wired]
    public void DoClear() => userNameInput.Clear();

    [Wired]
    public void DoClearCharacterName() => characterNameInput.Clear();

    [Wired]
    public void OnNamesChanged() => ViewModel.ReadFields();

    protected override void OnViewEnter(object?[]? userObjects)
    {
        ViewModel.DontSubmit = userObjects is [IReadOnlyDictionary<string, object> options, ..] && options.GetValueOrDefault("DontSubmit") is true;
        ViewModel.Initialize(userNameInput, characterNameInput);
        userNameInput.Focus();
    }
}
