/*
 * Popups that ask the player for a text. The base class fills in the titles and button texts and
 * keeps the focus in the field; GenericTextInputView adds a cost and returns the answer as a task.
 * That task ends by a button or by the popup's destruction, so a caller isn't left waiting.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks for a text.</summary>
/// <remarks>User objects: title, message, placeholder, and both buttons as keys of texts.</remarks>
public abstract class TextInputView<ViewModelT> : UICanvasComponentView<ViewModelT> where ViewModelT : class, IVisualViewModel
{
    [Authored] private LocalizeTextEvent? m_Title;
    [Authored] private LocalizeTextEvent? m_Message;
    [Authored] private LocalizeTextEvent? m_PlaceHolder;
    [Authored] private LocalizeTextEvent? m_ConfirmButtonText;
    [Authored] private LocalizeTextEvent? m_CancelButtonText;
    [Authored] private Button m_CancelButton = null!;
    [Authored] private Button m_ConfirmButton = null!;
    [Authored] private TextField textInput = null!;

    public Button CancelButton => m_CancelButton;
    public Button ConfirmButton => m_ConfirmButton;
    public TextField TextInput => textInput;
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    protected PopupFactory PopupFactory { get; private set; } = null!;

    [Inject]
    public void Construct(PopupFactory popupFactory) => PopupFactory = popupFactory;

    [Wired]
    public void DoClear() => textInput.Text = "";

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // The order is that of the user objects: index 0 is the title and index 4 the cancel
        // button.
        LocalizeTextEvent?[] texts = [m_Title, m_Message, m_PlaceHolder, m_ConfirmButtonText, m_CancelButtonText];
        for (var i = 0; i < texts.Length; i++)
        {
            // A missing or empty key leaves the text that was authored in the popup.
            if (texts[i] != null && GetUserStringOrDefault(userObjects, i) is { Length: > 0 } key)
                texts[i]!.SetTableAndEntryFromPath(key);
        }
    }

    protected override void OnViewEnter(object?[]? userObjects) => textInput.Focus();

    /// <summary>
    /// Coming back from another view may have taken the focus from the field.
    /// </summary>
    protected override void OnViewReturn() => textInput.Focus();
}

/// <summary>Asks for a text that may cost something: the cost follows the keys.</summary>
public sealed class GenericTextInputView : TextInputView<GenericTextInputViewModel>
{
    /// <summary>
    /// Null until GetTextAsync is called.
    /// </summary>
    private TaskCompletionSource<InputResult<string>>? answer;

    /// <summary>The text as it was typed. Ends when the popup is gone.</summary>
    public async Task<InputResult<string>> GetTextAsync(string? text = null)
    {
        // OnDestroyed has already run by now and couldn't complete a new answer.
        if (IsDestroyed)
            return InputResult<string>.Failure();
        // The caret goes behind the given text, so that typing continues it.
        if (text is not null)
            (TextInput.Text, TextInput.CaretPosition) = (text, text.Length);
        // Continuations run asynchronously, so the removal of the listeners and the closing don't
        // run inside the button's own click call.
        answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        // The first answer wins: a second press or a later destruction finds the task completed,
        // and TrySetResult then changes nothing.
        void Confirm() => answer.TrySetResult(InputResult<string>.Success(TextInput.Text));
        void Cancel() => answer.TrySetResult(InputResult<string>.Failure());
        ConfirmButton.OnClick.AddListener(Confirm);
        CancelButton.OnClick.AddListener(Cancel);
        var result = await answer.Task;
        ConfirmButton.OnClick.RemoveListener(Confirm);
        CancelButton.OnClick.RemoveListener(Cancel);
        await PopupFactory.CloseThisPopupAsync(this);
        return result;
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        // The cost follows the five texts of the base class, hence index 5; without one the text
        // is free.
        ViewModel.Initialize(TryGetUserObject<long>(userObjects, 5, out var cost) ? cost : 0);
    }

    protected override void OnDestroyed()
    {
        // Counts as cancelled if no button was pressed before the popup went.
        answer?.TrySetResult(InputResult<string>.Failure());
        base.OnDestroyed();
    }
}
