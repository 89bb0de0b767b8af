using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks for something that the player enters and confirms.</summary>
public abstract class InputView<ViewModelT, AnswerT> : UICanvasComponentView<ViewModelT> where ViewModelT : class, IVisualViewModel
{
    [Authored] private protected LocalizeTextEvent? m_Title;
    [Authored] private protected LocalizeTextEvent? m_PlaceHolder;
    [Authored] private protected LocalizeTextEvent? m_ConfirmButtonText;
    [Authored] private protected LocalizeTextEvent? m_CancelButtonText;
    [Authored] private Button m_CancelButton = null!;
    [Authored] private Button m_ConfirmButton = null!;

    private FrameTaskSource<InputResult<AnswerT>>? answer;

    public Button CancelButton => m_CancelButton;
    public Button ConfirmButton => m_ConfirmButton;
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    protected PopupFactory PopupFactory { get; private set; } = null!;

    [Inject]
    public void Construct(PopupFactory popupFactory) => PopupFactory = popupFactory;

    /// <summary>Waits for a button, then closes the popup and ends when it is gone.</summary>
    protected async Task<InputResult<AnswerT>> AskAsync(Func<AnswerT> read)
    {
        answer = new();
        void Confirm() => answer.TrySetResult(InputResult<AnswerT>.Success(read()));
        void Cancel() => answer.TrySetResult(InputResult<AnswerT>.Failure());
        ConfirmButton.OnClick.AddListener(Confirm);
        CancelButton.OnClick.AddListener(Cancel);
        var result = await answer.Task;
        ConfirmButton.OnClick.RemoveListener(Confirm);
        CancelButton.OnClick.RemoveListener(Cancel);
        await PopupFactory.CloseThisPopupAsync(this);
        return result;
    }

    protected override void OnDestroyed()
    {
        answer?.TrySetResult(InputResult<AnswerT>.Failure());
        base.OnDestroyed();
    }

    /// <summary>The user objects are keys in the order of the texts; where one is missing, the template's text stays.</summary>
    protected static void SetTexts(object?[]? userObjects, params ReadOnlySpan<LocalizeTextEvent?> texts)
    {
        for (var i = 0; i < texts.Length; i++)
        {
            if (texts[i] is { IsDestroyed: false } text && GetUserStringOrDefault(userObjects, i) is { Length: > 0 } key)
                text.SetTableAndEntryFromPath(key);
        }
    }
}
