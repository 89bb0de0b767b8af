/*
 * Shows or hides a dot through the opacity of a canvas group. Enabling registers it with the
 * notification service, which calls OnNotificationDotChanged at once and again after changes;
 * UpdateDotState then decides by the override or else by the flags. NotificationDotBindingTrigger
 * sets that override on one or more dots from a bound bool. AlwaysShow dots get their opacity in
 * OnCreated and are passed over by registration, viewing and updates.
 */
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
    [Authored] private RectTransform? OverrideDot;
    [Authored] private NotificationDotType FlagsCondition;
    [Authored] private string[] Flags = [];

    private INotificationBubbleService? notificationBubbleService;
    private bool? m_OverrideBubbleActive;
    private CanvasGroup? _canvasGroup;

    public INotificationBubbleService? NotificationBubbleService => notificationBubbleService;

    /// <summary>Overrides the flags. Null lets the dot follow them again.</summary>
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
            // Found or added at first use, on OverrideDot's object if one is set, and looked up
            // again if the group was destroyed.
            if (_canvasGroup == null)
                _canvasGroup = (OverrideDot?.SceneObject ?? SceneObject).GetOrAddComponent<CanvasGroup>();
            return _canvasGroup;
        }
    }

    /// <summary>
    /// An override of false also beats the flags. With flags A and B and only A raised, Any shows
    /// the dot and All hides it. Without a service the result is false.
    /// </summary>
    private bool IsWanted => m_OverrideBubbleActive
        ?? (FlagsCondition == NotificationDotType.All ? notificationBubbleService?.All(Flags) : notificationBubbleService?.Any(Flags))
        ?? false;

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
        // Registration depends on the number of flags, so it is redone: a dot going from none to
        // one joins the service, and one going back to none leaves. The closing update covers the
        // dot that isn't registered and so isn't called.
        UnregisterNotificationService();
        Flags = flags;
        RegisterNotificationService();
        UpdateDotState();
    }

    [Wired]
    public void MarkViewed()
    {
        // This lowers the flags in the shared service, so other dots with the same flags change as
        // well.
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

    /// <summary>The dot's look changes only at the next notification.</summary>
    public void ClearOverride() => m_OverrideBubbleActive = null;

    public void UpdateDotState()
    {
        if (FlagsCondition == NotificationDotType.AlwaysShow)
            return;
        canvasGroup.Alpha = IsWanted ? 1 : 0;
    }

    protected override void OnCreated()
    {
        // Dots with flags start hidden, and registering in OnEnabled brings their real state. The
        // group takes no raycasts, so the dot doesn't catch clicks meant for what lies beneath.
        canvasGroup.Alpha = FlagsCondition == NotificationDotType.AlwaysShow ? 1 : 0;
        (canvasGroup.BlocksRaycasts, canvasGroup.Interactable) = (false, false);
    }

    protected override void OnEnabled() => RegisterNotificationService();

    protected override void OnDisabled() => UnregisterNotificationService();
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

    /// <summary>
    /// Only the binding ends here. The override stays set, so the dots keep their last state
    /// instead of following their flags again.
    /// </summary>
    protected override void OnDisabled() => m_OverrideVisibleBinding.Unbind(Show);

    private void Show(bool isVisible)
    {
        // The appended dot is null if none was authored or found on this object; the check in the
        // loop skips it.
        foreach (var dot in (m_OtherNotificationDots ?? []).Append(m_NotificationDot))
        {
            if (dot != null)
                dot.SetOverride(isVisible);
        }
    }
}
