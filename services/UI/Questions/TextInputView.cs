using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks for a text.</summary>
/// <remarks>User objects: title, message, placeholder, and both buttons as keys of texts.</remarks>
public abstract class TextInputView<ViewModelT> : InputView<ViewModelT, string>, IVisualCanvasBackButtonOverride where ViewModelT : class, IVisualViewModel
{
    [Authored] private LocalizeTextEvent? m_Message;
    [Authored] private TextField textInput = null!;

    private string given = "";

    public TextField TextInput => textInput;

    /// <summary>Enter confirms while the button can be pressed.</summary>
    [Wired]
    public void DoConfirm() => ConfirmButton.OnSubmit();

    [Wired]
    public void DoClear() => textInput.Clear();

    /// <summary>The text as it was typed. Ends when the popup is gone.</summary>
    public async Task<InputResult<string>> GetTextAsync(string? text = null)
    {
        if (IsDestroyed)
            return InputResult<string>.Failure();
        given = text ?? "";
        if (text is not null)
            (textInput.Text, textInput.CaretPosition) = (text, text.Length);
        return await AskAsync(() => textInput.Text);
    }

    public void GoBack() => GoBackAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        SetTexts(userObjects, m_Title, m_Message, m_PlaceHolder, m_ConfirmButtonText, m_CancelButtonText);

        // The template's message belongs to its own title.
        var (title, message) = (GetUserStringOrDefault(userObjects, 0), GetUserStringOrDefault(userObjects, 1));
        m_Message.Live()?.SceneObject.SetActive(string.IsNullOrEmpty(title) || !string.IsNullOrEmpty(message));
    }

    protected override void OnViewEnter(object?[]? userObjects) => textInput.Focus();

    protected override void OnViewReturn() => textInput.Focus();

    /// <summary>Asks before a longer text is dropped. A name is quickly typed again.</summary>
    private async Task GoBackAsync()
    {
        if (!textInput.IsMultiline || textInput.Text == given
            || await PopupFactory.ShowConfirmationPopupOnTopForKeyAsync("TextDiscard", "GuildBulletinDiscardConfirm",
                "GuildBulletinDiscardCancel", kind: QuestionKind.Loss))
        {
            await PopupFactory.CloseThisPopupAsync(this);
        }
    }
}

/// <summary>Asks for a text that may cost something: the cost follows the keys.</summary>
public sealed class GenericTextInputView : TextInputView<GenericTextInputViewModel>
{
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize(TryGetUserObject<long>(userObjects, 5, out var cost) ? cost : 0);
    }
}
