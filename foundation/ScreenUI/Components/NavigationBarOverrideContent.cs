/*
 * Hides the listed navigation buttons while a view is entered and lifts the view's own container
 * above the bar. OnEnter_HideNavigation notes each button's former state in hiddenItems;
 * OnExit_RevertHiddenNavigation restores from that list and empties it.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Placed on a view's object: hides buttons of the navigation bar while the view is entered, and shows a part of the view above the bar.</summary>
public sealed class NavigationBarOverrideContent : Component
{
    private const float OverrideHeight = 236;

    [Authored] private string[] HideExistingNavigations = [];
    [Authored] private Canvas? OverrideContainer;
    private readonly List<(IVisualNavigationBarItem Item, bool WasShown)> hiddenItems = [];

    [Inject] public IPopupFactory PopupFactory { get; set; } = null!;

    public IReadOnlyList<(IVisualNavigationBarItem Item, bool WasShown)> HiddenItems => hiddenItems;

    public void OnEnter_HideNavigation()
    {
        // Without a bar there is no sorting order to rise above either, so the container is left
        // alone too.
        if (PopupFactory.GetVisualNavigationBar() is not { } bar)
            return;
        foreach (var route in HideExistingNavigations)
        {
            if (bar.FindNavigationButton(route)?.GetComponent<IVisualNavigationBarItem>() is not { } item)
                continue;
            // The state is read before hiding, so a button that was hidden already stays hidden
            // after the exit.
            hiddenItems.Add((item, item.Shown));
            item.Show(enable: false, instant: false);
        }

        if (OverrideContainer == null)
            return;
        OverrideContainer!.OverrideSorting = true;
        OverrideContainer.SortingOrder = bar.SortingOrder + 1;
        OverrideContainer.SceneObject.Rect.SetSizeWithCurrentAnchors(1, OverrideHeight);
    }

    public void OnExit_RevertHiddenNavigation()
    {
        foreach (var (item, wasShown) in hiddenItems)
        {
            // A button may have been destroyed while the view was open, and is then passed over.
            if (!item.IsNullEngineObj())
                item.Show(wasShown, instant: false);
        }
        hiddenItems.Clear();
        if (OverrideContainer != null)
            OverrideContainer!.OverrideSorting = false;
    }
}
