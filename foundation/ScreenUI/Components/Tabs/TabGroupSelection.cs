/*
 * Offers selection by index or predicate on top of the TabsGroup of the same object. Selecting
 * sets isOn of the tab, so the group handles the deselection and raises onTabChanged, to which
 * ScrollTo listens from creation to destruction.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Selects tabs by index or by a condition, and scrolls the selected tab into view.</summary>
[Requires(typeof(TabsGroup))]
public sealed class TabGroupSelection : Component
{
    [Authored] private bool ScrollSelectedTabIntoView;
    private TabsGroup tabGroup = null!;
    private ScrollViewBase? scroll;

    public int TabsCount => tabGroup.TabsCount;
    public Tab? Current => tabGroup.CurrentTab;

    public Tab? Find(Func<Tab, bool> predicate) => ActiveTabs().FirstOrDefault(predicate);

    public void Select(Tab? tab)
    {
        // A search through the children can also find tabs of another group, which are ignored
        // here.
        if (tab != null && tab.group == tabGroup)
            tab.isOn = true;
    }

    /// <summary>
    /// The index counts only tabs active in the hierarchy: with the second of three hidden, index 1
    /// is the third. An index out of range selects nothing.
    /// </summary>
    public void Select(int index) => Select(ActiveTabs().ElementAtOrDefault(index));

    protected override void OnCreated()
    {
        tabGroup = GetComponent<TabsGroup>()!;
        scroll = GetComponentInParent<ScrollViewBase>();
        tabGroup.onTabChanged.AddListener(ScrollTo);
    }

    protected override void OnDestroyed() => tabGroup.onTabChanged.RemoveListener(ScrollTo);

    private IEnumerable<Tab> ActiveTabs() => tabGroup.GetComponentsInChildren<Tab>().Where(static x => x.SceneObject.ActiveInHierarchy);

    private void ScrollTo(Tab tab)
    {
        if (scroll == null || !ScrollSelectedTabIntoView || tab.Transform is not RectTransform rect)
            return;
        scroll.JumpTo(scroll.horizontal ? rect.AnchoredPosition.X : rect.AnchoredPosition.Y);
    }
}
