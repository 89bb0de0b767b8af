using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes a control look locked. A click explains why instead.</summary>
public class LockedComponent : ObservableComponent
{
    private const float LockedAlpha = 0.5f;

    /// <summary>Off lets a locked control be tapped, which explains the lock.</summary>
    [Authored] private bool DisableInteraction = true;
    [Authored] private LocalizeTextEvent? BaseTextEvent;
    [Authored] private LocalizeTextEvent? LockTextEvent;
    [Authored] private Button? Button;
    [Authored] private List<SceneObject> m_SceneObjectsToHide = [];
    [Authored] private string LockedTitleKey = "LockedTitle";
    [Authored] private string LockedMessageKey = "LockedMessage";

    private readonly WiredEvent myButtonOnClick = new();
    private WiredEvent? oldButtonOnClick;
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Constructor(IPopupFactory factory) => popupFactory = factory;

    public virtual bool IsLocked() => IsActiveAndEnabled;

    public void LockClicked()
    {
        if (OnLockClicked())
            oldButtonOnClick?.Invoke();
    }

    /// <summary>Whether the click may go through.</summary>
    protected virtual bool OnLockClicked()
    {
        if (!IsLocked())
            return true;
        popupFactory.ShowWarningPopupOnTopAsync(LockedTitleKey, LockedMessageKey).Forget();
        return false;
    }

    protected void UpdateLock() => UpdateLock(IsLocked());

    protected virtual void UpdateLock(bool locked)
    {
        locked &= IsActiveAndEnabled;
        var group = SceneObject.GetOrAddComponent<CanvasGroup>();
        group.BlocksRaycasts = group.Interactable = !(locked && DisableInteraction);
        group.Alpha = locked ? LockedAlpha : 1;
        if (BaseTextEvent != null && LockTextEvent != null)
        {
            LockTextEvent.TextLabel = BaseTextEvent.TextLabel;
            (BaseTextEvent.Enabled, LockTextEvent.Enabled) = (!locked, locked);
        }
        foreach (var item in m_SceneObjectsToHide)
            item.SetActive(!locked);
        OnLockUpdated();
    }

    protected virtual void OnLockUpdated() { }

    protected override void OnAwake()
    {
        if (Button == null)
            return;
        myButtonOnClick.AddListener(LockClicked);
        oldButtonOnClick = Button.OnClick;
        Button.OnClick = myButtonOnClick;
    }

    protected override void OnEnabled() => UpdateLock();

    protected override void OnStarted() => UpdateLock();

    protected override void OnDisabled()
    {
        if (!IsDestroyed)
            UpdateLock(false);
    }

    protected override void OnBindingDestroyed()
    {
        if (Button != null && oldButtonOnClick is not null)
            Button.OnClick = oldButtonOnClick;
    }
}
