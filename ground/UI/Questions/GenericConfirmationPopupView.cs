using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks yes or no. Whatever closes the popup without an answer means no.</summary>
/// <remarks>
/// User objects: title, message, both buttons and a warning as keys of texts, then the arguments of all these texts.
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

    /// <summary>"Yes" destroys something for good, so its button isn't golden.</summary>
    private static readonly HashSet<string> losses =
    [
        "DeleteAccountTitle", "DeleteCommentTitle", "GuildKickUserTitle", "GuildLeaveConfirmTitle", "GuildRemoveSelfLeaderTitle", "GuildBulletinDiscardTitle", "HouseRolesDiscardTitle", "TextDiscardTitle",
        "TeamManagementClearAllConfirmTitle", "LeaveRaidTitle",
    ];

    /// <summary>The question often opens by mistake, so the button that changes nothing is golden.</summary>
    private static readonly HashSet<string> mishaps = ["LeaveGameTitle", "UI/BattleHandOverTitle"];

    /// <summary>"Yes" spends something dear or can't be undone. By keys the ring begins at the other answer, so that a quick Enter doesn't pay.</summary>
    private static readonly HashSet<string> payments =
    [
        "SummonSend", "SpinPay", "UI/RefillBuy", "FountainThrow", "PremiumShopConfirmationTradeButton", "VIPDealConfirmationConfirm", "SendGiftConfirm", "NamePaidConfirmationConfirm", "BirthdayPaidConfirmationConfirm", "HouseFoundButton",
        "UI/StoryUnlock", "UI/WarDeclare", "SpiritMergeIn", "PersonRemove", "RestoreConfirmationConfirm", "ChangeToServerConfirm", "CreateNewOnServerConfirm",
    ];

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
        var title = userObjects?.FirstOrDefault() as string ?? "";
        if (losses.Contains(title))
        {
            ConfirmButton?.Wear("danger-button");
            m_Panel?.Style = "warning";
            m_Alarm?.SetActive(true);
        }
        if (mishaps.Contains(title))
        {
            ConfirmButton?.Wear("button");
            CancelButton?.Wear("main-button");
            CancelButton?.Transform.SetAsLastSibling();
        }
        var warns = SetText(m_WarningText, 4);
        if (warns || losses.Contains(title) || payments.Contains(GetUserStringOrDefault(userObjects, 2) ?? ""))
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
