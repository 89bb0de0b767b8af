/*
 * Keeps the list of enabled tabs and the current one, and moves the separator to it. Tabs register
 * themselves and call NotifyTabOn when they are switched on; it replaces currentTab, deselects the
 * others, raises onTabChanged and starts the separator's move. Code that wants to change the
 * selection sets isOn on a tab, as CurrentTab and Go do, so that the tab's state and the group's
 * stay equal.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Tabs of which one is selected, with a line that slides below the selected tab.</summary>
public sealed class TabsGroup : Component
{
    private const float SlideTime = 0.5f;

    [Authored] private bool m_AllowSwitchOff;
    [Authored] private SceneObject? m_Separator;
    [Authored] private bool m_KeepSiblingPosition;
    [Authored] private bool m_AllowLoop;
    [Authored] private bool allowNoTabsOn;

    /// <summary>
    /// Holds tabs in order of registration, which decides what next and previous mean. Disabled
    /// tabs have removed themselves.
    /// </summary>
    private readonly List<Tab> m_Tabs = [];
    /// <summary>
    /// The tab last accepted by NotifyTabOn. It stays set when that tab is disabled and leaves the
    /// list.
    /// </summary>
    private Tab? currentTab;
    private bool isSeparatorPlaced;

    public bool allowSwitchOff { get => m_AllowSwitchOff; set => m_AllowSwitchOff = value; }
    [field: Authored] public WiredEvent<Tab> onTabChanged { get; private set; } = new();
    public int TabsCount => m_Tabs.Count;
    public IReadOnlyList<Tab> Tabs => m_Tabs;

    /// <summary>The selected tab. Setting it goes through the tab itself, so that the others are deselected.</summary>
    public Tab? CurrentTab
    {
        get => currentTab;
        set
        {
            if (value != null && value != currentTab)
                value.isOn = true;
        }
    }

    /// <summary>
    /// Gives -1 before any selection and also when the current tab has left the list.
    /// </summary>
    private int CurrentIndex => currentTab is null ? -1 : m_Tabs.IndexOf(currentTab);

    public void NotifyTabOn(Tab tab, bool sendCallback = true)
    {
        // A repeated report of the current tab ends here, so it raises no second event and starts
        // no animation.
        if (ReferenceEquals(tab, currentTab))
            return;
        ValidateTabIsInGroup(tab);
        // A hidden tab isn't in the list, so it must be deselected here, or it would still be selected when it is shown again.
        if (currentTab != null && !m_Tabs.Contains(currentTab))
            currentTab.SetIsOnWithoutNotify(false);
        if (currentTab != null)
            tab.TakeLight(currentTab);
        // Set before the others are deselected. The new tab is already on by then, so AnyTabOn is
        // true and each deselected tab accepts being off.
        currentTab = tab;
        // Works on a copy, because deselecting runs effects and callbacks that could change the
        // list.
        foreach (var other in m_Tabs.ToArray())
        {
            if (ReferenceEquals(other, tab))
                continue;
            if (sendCallback)
                other.isOn = false;
            else
                other.SetIsOnWithoutNotify(false);
        }
        if (sendCallback)
            onTabChanged.Invoke(tab);
        UpdateSeperator(tab).Forget();
    }

    public void RegisterTab(Tab tab)
    {
        if (!m_Tabs.Contains(tab))
            m_Tabs.Add(tab);
    }

    public void UnregisterTab(Tab tab) => m_Tabs.Remove(tab);

    public void ValidateTabIsInGroup(Tab? tab)
    {
        if (tab == null || !m_Tabs.Contains(tab))
            throw new ArgumentException($"Tab {tab} is not part of ToggleGroup {this}");
    }

    public bool AnyTabOn() => m_Tabs.Exists(static x => x.isOn);

    /// <summary>
    /// Throws if no tab is on, so AnyTabOn has to be checked first.
    /// </summary>
    public Tab GetFirsTabOn() => m_Tabs.First(static x => x.isOn);

    [Wired]
    public void NextTab() => Go(1);

    [Wired]
    public void PreviousTab() => Go(-1);

    public bool CanOpenNext() => m_AllowLoop || currentTab is not null && CurrentIndex < m_Tabs.Count - 1;

    public bool CanPreviousNext() => m_AllowLoop || currentTab is not null && CurrentIndex > 0;

    /// <summary>
    /// Also true while no tab has been selected, as is IsFirstTabSelected.
    /// </summary>
    public bool IsLastTabSelected() => currentTab is null || CurrentIndex == m_Tabs.Count - 1;

    public bool IsFirstTabSelected() => currentTab is null || CurrentIndex == 0;

    public async Task UpdateSeperator(Tab? tab)
    {
        if (tab == null || m_Separator == null || m_Separator.Transform.Parent is not { } parent)
            return;

        // Before the first layout, the positions of the tabs aren't known, so the line appears without an animation.
        var slideTime = isSeparatorPlaced ? SlideTime : 0;
        // Several calls can wait here during the first frame; the check after it lets only the one
        // for the current tab go on.
        if (!isSeparatorPlaced)
            await Wait.EndOfFrame();
        if (tab == null || m_Separator == null || !ReferenceEquals(tab, currentTab))
            return;
        isSeparatorPlaced = true;
        // The layout is rebuilt now because the target is computed from the tab's position and
        // width just below.
        if (parent is RectTransform row)
            Host.Part<CanvasScheduler>().RebuildNow(row);
        if (!m_KeepSiblingPosition)
            m_Separator.Transform.SetAsLastSibling();

        var line = m_Separator.Transform;
        // Only x follows the tab, converted into the space of the line's parent; y and z stay as
        // they are.
        var target = new Vector3(parent.InverseTransformPoint(tab.Transform.Position).X, line.LocalPosition.Y, line.LocalPosition.Z);
        if (line is RectTransform rect && tab.Transform is RectTransform under)
            Animations.AdjustSizeVisualElementAsync(rect, new(under.Width, rect.Height), slideTime).Forget();
        await Animations.MoveVisualElementLocalAsync(line, line.LocalPosition, target, slideTime);
    }

    protected override void OnStarted()
    {
        // A tab that was hidden before it ever ran hasn't hidden its page, which would lie above the others.
        foreach (var tab in SceneObject.GetComponentsInChildren<Tab>())
        {
            if (!tab.IsActive && !tab.isOn)
                tab.content?.SetActive(false);
        }
        // If several tabs start switched on, the first in the list wins and NotifyTabOn deselects
        // the rest. If none is on, the first tab is selected unless allowNoTabsOn is set.
        if (AnyTabOn())
            NotifyTabOn(GetFirsTabOn());
        else if (!allowNoTabsOn && m_Tabs.Count > 0)
            m_Tabs[0].isOn = true;
    }

    private void Go(int by)
    {
        if (currentTab is null || m_Tabs.Count == 0)
            return;
        // With three tabs and index 2, NextTab gets 3. Without looping, the range check below
        // drops it; with looping, Maths.Wrap first brings it back into the list.
        var next = CurrentIndex + by;
        if (m_AllowLoop)
            next = Maths.Wrap(next, 0, m_Tabs.Count);
        if (next >= 0 && next < m_Tabs.Count)
            m_Tabs[next].isOn = true;
    }
}
