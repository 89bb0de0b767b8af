using Nightlore.Engine;

namespace Brindle;

public enum NotificationDotType
{
    Any = 0,
    All = 1,
    AlwaysShow = 2,
}

/// <summary>A red dot that shows while its flags are raised. Only its opacity changes, so that it keeps its place.</summary>
public sealed class NotificationDot : Component, INotificationDotReceiver
{
    /// <summary>Who sees a dot everywhere stops looking.</summary>
    public const int MostAtOnce = 3;

    [Authored] private RectTransform? OverrideDot;
    [Authored] private NotificationDotType FlagsCondition;
    [Authored] private string[] Flags = [];

    /// <summary>Dots with a turn are never more than <see cref="MostAtOnce"/> at the same time: those with a higher one wait until a lower one is gone. 0 waits for nobody.</summary>
    [Authored] private int turn;

    private INotificationBubbleService? notificationBubbleService;
    private bool? m_OverrideBubbleActive;
    private CanvasGroup? _canvasGroup;

    public INotificationBubbleService? NotificationBubbleService => notificationBubbleService;

    /// <summary>Shows or hides the dot whatever its flags say; nothing follows them again.</summary>
    public bool? OverrideVisible
    {
        get => m_OverrideBubbleActive;
        set
        {
            m_OverrideBubbleActive = value;
            UpdateDotState();
        }
    }

    public CanvasGroup canvasGroup
    {
        get
        {
            if (_canvasGroup == null)
                _canvasGroup = (OverrideDot?.SceneObject ?? SceneObject).GetOrAddComponent<CanvasGroup>();
            return _canvasGroup;
        }
    }

    private bool IsWanted => m_OverrideBubbleActive
        ?? (FlagsCondition == NotificationDotType.All ? notificationBubbleService?.All(Flags) : notificationBubbleService?.Any(Flags))
        ?? false;

    private bool IsItsTurn => turn == 0
        || notificationBubbleService?.Recievers.Count(x => x.Receiver is NotificationDot { turn: > 0 } other && other.turn < turn && other.IsWanted) < MostAtOnce;

    [Inject]
    public void Construct(INotificationBubbleService service) => notificationBubbleService = service;

    public void RegisterNotificationService()
    {
        if (FlagsCondition != NotificationDotType.AlwaysShow && Flags.Length > 0)
            notificationBubbleService?.Add(this, SceneObject);
    }

    public void UnregisterNotificationService() => notificationBubbleService?.Remove(this);

    public void ChangeFlags(string[] flags)
    {
        UnregisterNotificationService();
        Flags = flags;
        RegisterNotificationService();
        UpdateDotState();
    }

    [Wired]
    public void MarkViewed()
    {
        if (FlagsCondition != NotificationDotType.AlwaysShow)
            notificationBubbleService?.MarkViewed(Flags);
    }

    public void MarkViewed(string flag)
    {
        if (FlagsCondition != NotificationDotType.AlwaysShow)
            notificationBubbleService?.MarkViewed(flag);
    }

    public void MarkViewed(IEnumerable<string> flags)
    {
        if (FlagsCondition != NotificationDotType.AlwaysShow)
            notificationBubbleService?.MarkViewed(flags);
    }

    public void OnNotificationDotChanged(NotificationDotChangedMessage message) => UpdateDotState();

    public void SetOverride(bool active) => OverrideVisible = active;

    /// <summary>Keeps its look until the next notice.</summary>
    public void ClearOverride() => m_OverrideBubbleActive = null;

    public void UpdateDotState()
    {
        if (FlagsCondition == NotificationDotType.AlwaysShow)
            return;
        canvasGroup.Alpha = IsWanted && IsItsTurn ? 1 : 0;
    }

    protected override void OnCreated()
    {
        canvasGroup.Alpha = FlagsCondition == NotificationDotType.AlwaysShow ? 1 : 0;
        (canvasGroup.BlocksRaycasts, canvasGroup.Interactable) = (false, false);
    }

    protected override void OnEnabled()
    {
        RegisterNotificationService();
        TellWhoWaits();
    }

    protected override void OnDisabled()
    {
        UnregisterNotificationService();
        TellWhoWaits();
    }

    private void TellWhoWaits()
    {
        if (turn > 0)
            notificationBubbleService?.Notify();
    }
}

/// <summary>Shows dots by a property of the view model instead of by flags.</summary>
public sealed class NotificationDotBindingTrigger : Component
{
    [Authored] private PropertyBindingReference<bool> m_OverrideVisibleBinding = new();
    [Authored] private NotificationDot? m_NotificationDot;
    [Authored] private NotificationDot[]? m_OtherNotificationDots;

    protected override void OnEnabled()
    {
        if (m_NotificationDot == null)
            m_NotificationDot = GetComponent<NotificationDot>();
        m_OverrideVisibleBinding.Bind(this, Show);
    }

    protected override void OnDisabled() => m_OverrideVisibleBinding.Unbind(Show);

    private void Show(bool isVisible)
    {
        foreach (var dot in (m_OtherNotificationDots ?? []).Append(m_NotificationDot))
        {
            if (dot != null)
                dot.SetOverride(isVisible);
        }
    }
}
