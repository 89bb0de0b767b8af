/*
 * Shows one tab's selection state and passes changes of it to its TabsGroup. A press or a set of
 * isOn leads to Set, which stores the value and, while both tab and group are active, calls
 * NotifyTabOn; the group then deselects the other tabs through their own Set. PlayEffect brings
 * graphic, label and page in line with m_IsOn. A tab is registered with its group only while it is
 * enabled, so OnEnabled and OnDisabled add and remove it without changing m_Group.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>A tab of a group, with the page that belongs to it.</summary>
public sealed class Tab : Component, IPointerClick, ISubmit
{
    private const float FadeTime = 0.21f;
    private const float LightTime = 0.3f;
    /// <summary>
    /// Delays the new page's fade-in, in seconds; deselecting has no such delay.
    /// </summary>
    private const float SwitchOnDelay = 0.09f;

    [Authored] private bool m_IsOn;

    /// <summary>Shown while the tab is selected.</summary>
    [Authored] private SceneObject? graphic;

    /// <summary>The tab's text, which has another style while the tab is selected.</summary>
    [Authored] private Label? label;
    [Authored] private string chosenStyle = "tab-chosen";
    [Authored] private TabsGroup? m_Group;

    /// <summary>The part of the graphic that slides here from the tab selected before.</summary>
    [Authored] private RectTransform? light;
    /// <summary>
    /// The label's style from OnCreated, which PlayEffect restores on deselection. It has to be
    /// read before PlayEffect overwrites the label.
    /// </summary>
    private string normalStyle = "";

    [field: Authored(Optional = true)] public SceneObject? content { get; set; }

    public bool isOn
    {
        get => m_IsOn;
        set
        {
            // Set does nothing for an equal value, so the PlayEffect below is what refreshes the
            // visuals in that case.
            Set(value);
            PlayEffect();
        }
    }

    public TabsGroup? group { get => m_Group; set => SetTabsGroup(value, true); }

    public bool IsActive => IsActiveAndEnabled;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        // A Selectable on the same object decides; without one, the canvas groups around the tab
        // do.
        if (GetComponent<Selectable>()?.IsInteractable ?? CanvasGroup.AllowsInteraction(Transform))
            isOn = true;
    }

    public void SetIsOnWithoutNotify(bool value) => Set(value, sendCallback: false);

    /// <summary>Selects or deselects the tab. The last selected tab stays selected unless its group allows none.</summary>
    public void Set(bool value, bool sendCallback = true)
    {
        if (m_IsOn == value)
            return;
        // The value is stored before the group is asked, because AnyTabOn reads it. If A is the
        // only selected tab and is set to false, AnyTabOn finds none and A goes back to true; if B
        // was just selected, A stays off.
        m_IsOn = value;
        if (m_Group is { IsActiveAndEnabled: true } tabs && IsActive)
        {
            if (value || !tabs.AnyTabOn() && !tabs.allowSwitchOff)
            {
                m_IsOn = true;
                tabs.NotifyTabOn(this, sendCallback);
            }
        }
        PlayEffect();
    }

    /// <summary>
    /// With setMemberValue false, only the registration changes and m_Group is kept, so a disabled
    /// tab can rejoin later. Unregistering first also moves a tab that rejoins to the end of the
    /// group's list.
    /// </summary>
    public void SetTabsGroup(TabsGroup? newGroup, bool setMemberValue)
    {
        if (m_Group != null)
            m_Group.UnregisterTab(this);
        if (setMemberValue)
            m_Group = newGroup;
        if (newGroup == null || !IsActive)
            return;
        newGroup.RegisterTab(this);
        if (m_IsOn)
            newGroup.NotifyTabOn(this);
    }

    public void PlayEffect(bool instant = false)
    {
        ShowContent(instant).Forget();
        if (graphic != null)
            graphic.SetActive(m_IsOn);
        if (label != null)
            label.Style = m_IsOn ? chosenStyle : normalStyle;
    }

    internal void TakeLight(Tab from)
    {
        if (light == null)
            return;
        Tween.CancelAll(light.SceneObject);
        // Both positions are local, so the tabs need a common parent. From a tab at x 100 to one
        // at 300, the light starts at -200 and slides to 0.
        var way = from.Transform.LocalPosition - Transform.LocalPosition;
        light.AnchoredPosition = new(way.X, way.Y);
        Tween.MoveAnchored(light, default, LightTime).Ease("OutCubic");
    }

    /// <summary>Fades the page in or out. After quick taps, several fades may run; the tab's state at the end decides.</summary>
    public async Task ShowContent(bool instant)
    {
        var page = content;
        if (page == null)
            return;
        if (page.GetComponent<CanvasGroup>() is not { } fade)
        {
            page.SetActive(m_IsOn);
            return;
        }

        // The state is remembered across the waits. If the tab is selected and deselected within
        // SwitchOnDelay, the first call sees the difference and stops, and the second fades the
        // page out from its present alpha.
        var isShowing = m_IsOn;
        if (isShowing)
        {
            page.SetActive(true);
            if (!instant)
                await Wait.Seconds(SwitchOnDelay);
        }
        if (page == null || fade == null || m_IsOn != isShowing)
            return;
        if (instant)
            fade.Alpha = isShowing ? 1 : 0;
        else
            await Animations.FadeVisualElementAsync(fade, fade.Alpha, isShowing ? 1 : 0, FadeTime);
        // A page is deactivated only after its fade-out, and not if the tab was selected again
        // meanwhile.
        if (page != null && m_IsOn == isShowing)
            page.SetActive(isShowing);
    }

    protected override void OnCreated()
    {
        normalStyle = label?.Style ?? "";
        if (content?.GetComponent<CanvasGroup>() is { } fade)
            fade.Alpha = m_IsOn ? 1 : 0;
    }

    protected override void OnEnabled()
    {
        SetTabsGroup(m_Group, false);
        PlayEffect(instant: true);
    }

    protected override void OnStarted()
    {
        SetTabsGroup(m_Group, true);
        PlayEffect(instant: true);
    }

    protected override void OnDisabled() => SetTabsGroup(null, false);
}
