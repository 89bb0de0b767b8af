/*
 * Keeps the buttons in step with the popup stack. OnCreated sorts the wired buttons into items and
 * middle, then subscribes FollowStack to the factory, which recomputes what is visible, what can
 * be pressed and what is marked. Visibility follows StackDepth and the screens' own hidden items,
 * the mark follows the address of the current screen. Fading the whole bar is separate: showState
 * holds the last request, and a newer fade replaces a running one. The injected factory and
 * navigation must be there before the stack is followed.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The strip of buttons at the bottom: a way back, the main destinations and the chat. The popup factory shows and hides it for each screen;
/// It follows the popup stack: the button of the screen on top is marked and can't be pressed.
/// </summary>
public sealed partial class NavBarCanvasView : UICanvasView<NavBarViewModel>, IVisualNavigationBar
{
    [Authored] private RectTransform? m_ActivationContent;
    [Authored] private float InitialHeight = 236;
    [Authored] private NavBarCanvasItem? m_BackButton;
    [Authored] private NavBarCanvasItem? m_ChatButton;
    [Authored] private List<NavBarCanvasItem> m_InitialItems = [];
    [Authored] private RectTransform m_Content = null!;
    [Authored] private RectTransform? m_OverrideContent;

    private readonly List<NavBarCanvasItem> items = [];

    /// <summary>The destinations that give way to the back button: all but the first and the last of the bar.</summary>
    private readonly List<NavBarCanvasItem> middle = [];
    private PopupFactory popupFactory = null!;
    private PopupNavigation navigation = null!;
    private NavBarCanvasItem? selectedItem;
    private readonly LatestTask fade = new();
    private int overrideStackDepth;
    private bool showState;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    public RectTransform? OverrideContent => m_OverrideContent;
    public int SortingOrder => AttachedCanvas?.SortingOrder ?? 0;
    public float NavHeight => m_Content.Size.Y;
    public IReadOnlyList<NavBarCanvasItem> Items => items;

    /// <summary>Takes the place of the history's depth when it is 0 or more.</summary>
    public int OverrideStackDepth
    {
        get => overrideStackDepth;
        set
        {
            // A negative value hands the depth back to the history. The buttons are updated at
            // once, without waiting for a change of the stack.
            overrideStackDepth = value;
            UpdateAllButtonsBasedOnStackDepth(StackDepth);
        }
    }

    public int StackDepth => overrideStackDepth >= 0 ? overrideStackDepth : navigation.CountHistory;

    [Inject]
    public void Constructor(PopupFactory popupFactory, PopupNavigation navigation) => (this.popupFactory, this.navigation) = (popupFactory, navigation);

    public SceneObject? FindNavigationButton(string navigateTo) =>
        items.Find(x => x.GetComponent<SendNavigateMessage>()?.NavigateTo == navigateTo)?.SceneObject;

    public void SetInteractable(bool interactable)
    {
        if (RootCanvasGroup != null)
            RootCanvasGroup!.Interactable = interactable;
    }

    /// <summary>
    /// Only presses the button. The mark moves later, in FollowStack, when the stack has really
    /// changed.
    /// </summary>
    public void ItemRequestedSelect(NavBarCanvasItem? item)
    {
        if (item != null && item != selectedItem)
            item.OnSelect();
    }

    public void ShowOrHide(bool show, float time)
    {
        if (show == showState)
            return;
        // Set before the fade ends, so a repeated request doesn't restart it, even with another
        // time.
        showState = show;
        FadeAsync(show, time, fade.Begin(default)).Forget();
    }

    /// <summary>
    /// Sets the state without a fade. It records showState as well, so a following ShowOrHide with
    /// the same value does nothing.
    /// </summary>
    public void StartWithShowOrHide(bool show)
    {
        SetPivot(show ? 0 : 1);
        if (RootCanvasGroup is { } group)
            group.Alpha = show ? 1 : 0;
        SceneObject.SetActive(show);
        showState = show;
    }

    protected override void OnCreated()
    {
        m_Content.SetSizeWithCurrentAnchors(1, InitialHeight);
        // Comes before the subscriptions, because FollowStack works on the lists that are filled
        // here.
        AddItems();
        m_BackButton.Live()?.Show(false, instant: true);
        popupFactory.OnStackChanged += FollowStack;
        popupFactory.OnTransitionCompleted += FollowStack;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FollowStack();
    }

    protected override void OnDestroyed()
    {
        // The factory's events hold a reference to this bar until the handlers are removed.
        popupFactory.OnStackChanged -= FollowStack;
        popupFactory.OnTransitionCompleted -= FollowStack;
        fade.Cancel();
        base.OnDestroyed();
    }

    private void AddItems()
    {
        // The order matters, as the first and last present buttons stay out of middle. With back,
        // three destinations and chat wired, middle gets the three; missing buttons are dropped
        // before the ends are determined.
        NavBarCanvasItem?[] all = [m_BackButton, .. m_InitialItems, m_ChatButton];
        var present = all.OfType<NavBarCanvasItem>().ToArray();
        foreach (var item in present)
        {
            if (TryGetDestination(item, out var destination) && destination is null)
            {
                // A screen that this game doesn't have.
                item.SceneObject.SetActive(false);
                // Skipped items enter neither list, so later updates of the stack don't show them
                // again.
                continue;
            }
            item.SceneObject.GetOrAddComponent<Canvas>();
            item.SceneObject.GetOrAddComponent<GraphicRaycaster>();
            items.Add(item);
            if (item != present[0] && item != present[^1])
                middle.Add(item);
            item.Initialize(this);
        }
    }

    /// <summary>Fades the bar. A fade that was replaced by another one changes nothing any more.</summary>
    private async Task FadeAsync(bool show, float time, CancellationToken cancel)
    {
        if (RootCanvasGroup is not { } group)
            return;
        // Needed for hiding as well: the object stays active while it fades, and is switched off
        // only at the end.
        SceneObject.SetActive(true);
        SetPivot(0);
        // Starts at the present alpha, so a hide that is replaced at 0.4 turns into a fade from
        // 0.4 to 1 without a jump.
        await Animations.FadeVisualElementAsync(group, group.Alpha, show ? 1 : 0, time, token: cancel);
        if (!cancel.IsCancellationRequested && !IsDestroyed)
            SceneObject.SetActive(show);
    }

    private void SetPivot(float y)
    {
        if (m_ActivationContent != null)
            m_ActivationContent.Pivot = m_ActivationContent.Pivot with { Y = y };
    }

    private void UpdateAllButtonsBasedOnStackDepth(int depth)
    {
        // At depth 1 the middle is shown and the back button hidden; at depth 2 it is the other
        // way round. A screen can hide either, but can't force one to show.
        Show(m_BackButton, depth > 1 && !IsHiddenByScreen(m_BackButton));
        middle.ForEach(x => Show(x, depth <= 1 && !IsHiddenByScreen(x)));
    }

    /// <summary>
    /// Looks at the whole stack, so a screen further down still hides its items while another lies
    /// above it. Popups that are no longer live don't count.
    /// </summary>
    private bool IsHiddenByScreen(NavBarCanvasItem? item) => popupFactory.AllEntriesOnStack.Any(x =>
        x.Popup.Live()?.SceneObject.GetComponent<NavigationBarOverrideContent>()?.HiddenItems.Any(y => ReferenceEquals(y.Item, item)) == true);

    private void FollowStack()
    {
        if (IsDestroyed || Host.ExitToken.IsCancellationRequested)
            return;
        UpdateAllButtonsBasedOnStackDepth(StackDepth);
        NavBarCanvasItem? current = null;
        // ListInUse takes precedence over the popup on top when the factory has one.
        var address = (popupFactory.ListInUse ?? popupFactory.GetCurrentPopupCreationSetting())?.Address;
        foreach (var item in items)
        {
            var leadsSomewhere = TryGetDestination(item, out var setting);
            // Buttons that open no screen stay usable; the others need a known setting that the
            // factory allows now.
            item.SetCanNavigate(!leadsSomewhere || setting is not null && popupFactory.CanPopupWithAddress(setting.Address));
            if (current is null && setting is not null && setting.Address == address)
                current = item;
        }
        // Without an address the old mark stays. With an address that no button leads to, current
        // is null and the mark is cleared.
        if (address is not null)
            Select(current);
    }

    private void Select(NavBarCanvasItem? item)
    {
        if (item == selectedItem)
            return;
        // The old item may have been destroyed since it was marked, hence Live.
        selectedItem.Live()?.SetIsSelected(false);
        selectedItem = item;
        item?.SetIsSelected(true);
    }

    /// <summary>False for a button that opens no screen. An unknown destination gives no setting.</summary>
    private bool TryGetDestination(NavBarCanvasItem item, out IPopupCreationSettings? setting)
    {
        setting = null;
        // The popup message is looked for first, so it wins over a route on the same button. The
        // lookup's own result is ignored, since a null setting already tells callers that the
        // destination is unknown.
        if (item.GetComponent<ISendMessageComponentT<ChangeToPopupMessage>>() is { } popup)
        {
            popupFactory.TryGetPopupSettingByAddressOrType(popup.CreateMessage().PopupKey, out setting);
            return true;
        }
        if (item.GetComponent<ISendMessageComponentT<NavigateMessage>>() is not { } route)
            return false;
        popupFactory.TryGetPopupSettingByRoute(route.CreateMessage().Name, out setting);
        return true;
    }
}
