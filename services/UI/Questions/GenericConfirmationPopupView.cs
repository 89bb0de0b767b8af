using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks yes or no. Whatever closes the popup without an answer means no.</summary>
/// <remarks>
/// User objects: title, message, both buttons and a warning as keys of texts, then the arguments of all these texts, and last the kind of question.
/// An empty key for the second button removes it, since mere help has nothing to cancel.
/// </remarks>
public class GenericConfirmationPopupView : GenericOneButtonPopupView
{
    [Authored] private Panel? m_Panel;
    [Authored] private SceneObject? m_Alarm;
    [Authored] private LocalizeTextEvent? m_CancelButtonText;
    [Authored] private Button? m_CancelButton;
    [Authored] private RectTransform? m_WarningContainer;
    [Authored] private LocalizeTextEvent? m_WarningText;

    private FrameTaskSource<bool?>? choice;

    public Button? CancelButton => m_CancelButton;

    /// <summary>Null when the popup was closed without an answer.</summary>
    public bool? Answer { get; private set; }
    protected override int ArgsIndex => 5;

    /// <summary>Ends when the popup is gone.</summary>
    public override async Task<bool> WaitForUserInputAsync()
    {
        choice = new();
        if (IsDestroyed)
            return false;
        void Yes() => choice.TrySetResult(true);
        void No() => choice.TrySetResult(false);
        ConfirmButton?.OnClick.AddListener(Yes);
        CancelButton?.OnClick.AddListener(No);
        Answer = await choice.Task;
        ConfirmButton?.OnClick.RemoveListener(Yes);
        CancelButton?.OnClick.RemoveListener(No);
        await PopupFactory.CloseThisPopupAsync(this);
        return Answer is true;
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        SetText(m_CancelButtonText, 3);
        if (userObjects is [_, _, _, "", ..])
            CancelButton?.SceneObject.SetActive(false);
        var kind = TryGetUserObject<QuestionKind>(userObjects, ArgsIndex + 1, out var named) ? named : QuestionKind.Usual;
        if (kind == QuestionKind.Loss)
        {
            ConfirmButton?.Wear("danger-button");
            m_Panel?.Style = "warning";
            m_Alarm?.SetActive(true);
        }
        if (kind == QuestionKind.Mishap)
        {
            ConfirmButton?.Wear("button");
            CancelButton?.Wear("main-button");
            CancelButton?.Transform.SetAsLastSibling();
        }
        var warns = SetText(m_WarningText, 4);
        if (warns || kind is QuestionKind.Payment or QuestionKind.Loss)
            CancelButton?.SceneObject.AddComponent<FirstByTab>();
        if (m_WarningContainer != null)
            m_WarningContainer.SceneObject.SetActive(warns);
    }

    protected override void OnViewExit()
    {
        choice?.TrySetResult(null);
        base.OnViewExit();
    }

    protected override void OnDestroyed()
    {
        choice?.TrySetResult(null);
        base.OnDestroyed();
    }
}

/// <summary>The same question for another template.</summary>
public sealed class LocalGenericConfirmationPopupView : GenericConfirmationPopupView;
