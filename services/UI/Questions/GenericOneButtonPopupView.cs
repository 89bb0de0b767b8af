using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A notice with one button. The answer is always yes, also when the popup is closed in another way.</summary>
/// <remarks>User objects: title, message and button as keys of texts, then the arguments of all these texts.</remarks>
public class GenericOneButtonPopupView : UICanvasComponentView<EmptyViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private LocalizeTextEvent? m_Title;
    [Authored] private LocalizeTextEvent? m_Message;
    [Authored] private LocalizeTextEvent? m_ConfirmButtonText;
    [Authored] private Button? m_ConfirmButton;

    private readonly FrameTaskSource<bool> answer = new();
    private object?[] initial = [];

    public Button? ConfirmButton => m_ConfirmButton;
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Index of the texts' arguments among the user objects.</summary>
    protected virtual int ArgsIndex => 3;
    protected PopupFactory PopupFactory { get; private set; } = null!;

    [Inject]
    public void Construct(PopupFactory popupFactory) => PopupFactory = popupFactory;

    public virtual Task<bool> WaitForUserInputAsync() => answer.Task;

    [Wired]
    public void DoConfirm()
    {
        answer.TrySetResult(true);
        PopupFactory.CloseThisPopup(this);
    }

    public void GoBack() => PopupFactory.CloseThisPopup(this);

    /// <summary>Whether a popup with these user objects would say the same.</summary>
    public bool InitializationParametersAreEqual(params object?[]? userObjects)
    {
        for (var i = 0; i < ArgsIndex; i++)
        {
            if (!Equals(ValueAt(initial, i), ValueAt(userObjects, i)))
                return false;
        }
        return (ArgsOf(initial), ArgsOf(userObjects)) switch
        {
            (null, null) => true,
            ({ } mine, { } other) => mine.SequenceEqual(other),
            _ => false,
        };
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        initial = userObjects ?? [];
        SetText(m_Title, 0);
        SetText(m_Message, 1);
        SetText(m_ConfirmButtonText, 2);
    }

    protected override void OnDestroyed()
    {
        answer.TrySetResult(true);
        base.OnDestroyed();
    }

    /// <summary>Without a key the text stays that of the template.</summary>
    protected bool SetText(LocalizeTextEvent? text, int index)
    {
        if (text != null && ArgsOf(initial) is { } args)
        {
            for (var i = 0; i < args.Count; i++)
                text.SetArg(i.ToString(CultureInfo.InvariantCulture), args[i], dontRefresh: true);
            text.RefreshString();
        }
        if (ValueAt(initial, index) is not string { Length: > 0 } key)
            return false;
        if (text != null)
            text.SetTableAndEntryFromPath(key);
        return true;
    }

    private static object? ValueAt(object?[]? userObjects, int index) => userObjects is not null && index < userObjects.Length ? userObjects[index] : null;

    private IList<object>? ArgsOf(object?[]? userObjects) => ValueAt(userObjects, ArgsIndex) as IList<object>;
}
