using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks yes or no. Whatever closes the popup without an answer means no.</summary>
/// <remarks>User objects: title, message, both buttons and a warning as keys of texts, then the message's arguments.</remarks>
public class GenericConfirmationPopupView : GenericOneButtonPopupView
{
    [Authored] private LocalizeTextEvent? m_CancelButtonText;
    [Authored] private Button? m_CancelButton;
    [Authored] private RectTransform? m_WarningContainer;
    [Authored] private LocalizeTextEvent? m_WarningText;

    /// <summary>What is lost by a yes can't be had again: that button doesn't invite.</summary>
    private static readonly HashSet<string> losses =
    [
        "DeleteAccountTitle", "DeleteCommentTitle", "GuildKickUserTitle", "GuildLeaveConfirmTitle", "GuildRemoveSelfLeaderTitle", "GuildBulletinDiscardTitle", "TextDiscardTitle",
        "TeamManagementClearAllConfirmTitle", "LeaveRaidTitle", "UI/BagSellAskTitle",
    ];

    private FrameTaskSource<bool>? choice;

    public Button? CancelButton => m_CancelButton;

    /// <summary>The last answer.</summary>
    protected bool Result { get; private set; }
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
        Result = await choice.Task;
        ConfirmButton?.OnClick.RemoveListener(Yes);
        CancelButton?.OnClick.RemoveListener(No);
        await PopupFactory.CloseThisPopupAsync(this);
        return Result;
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        SetText(m_CancelButtonText, 3);
        if (userObjects?.FirstOrDefault() is string title && losses.Contains(title))
            WarnOfLoss();
        var warns = SetText(m_WarningText, 4);
        if (m_WarningContainer != null)
            m_WarningContainer.SceneObject.SetActive(warns);
    }

    private void WarnOfLoss()
    {
        const string danger = "danger-button";
        ConfirmButton?.GetComponent<Panel>()?.Style = danger;
        ConfirmButton?.GetComponentInChildren<Label>()?.Style = danger;
    }

    protected override void OnViewExit()
    {
        choice?.TrySetResult(false);
        base.OnViewExit();
    }

    protected override void OnDestroyed()
    {
        choice?.TrySetResult(false);
        base.OnDestroyed();
    }
}

/// <summary>The same question for another template.</summary>
public sealed class LocalGenericConfirmationPopupView : GenericConfirmationPopupView;
