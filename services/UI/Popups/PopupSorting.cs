using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Which view lies above which, and which ones are hidden below others.</summary>
internal sealed class PopupSorting(PopupStack stack, PopupColumns columns, PopupNavigationBar bar, Host host)
{
    private bool stackIsSorting;

    /// <summary>Views have other orders now.</summary>
    public event Action? Sorted;

    /// <summary>Gets the highest order so far, before the pinned popups have theirs; returns the highest one with its own.</summary>
    public Func<int, int>? BeforePinnedPopups { get; set; }

    /// <summary>The same, after the pinned popups.</summary>
    public Func<int, int>? AfterPinnedPopups { get; set; }

    public int HighestSortingOrder { get; set; }

    /// <summary>Sorts the stack from the bottom, the navigation bar above the highest screen that shows it, and the pinned popups above all.</summary>
    public void UpdateStackSortOrder(bool dontNotifyStackChange = false)
    {
        if (stackIsSorting)
            return;
        stackIsSorting = true;
        var entries = host.Lists.Take<PopupStackEntry>();
        try
        {
            entries.AddRange(stack.Entries);
            entries.Reverse();
            Sort(entries, dontNotifyStackChange);
        }
        finally
        {
            host.Lists.Give(entries);
            stackIsSorting = false;
        }
    }

    /// <summary>
    /// Hides the views below one that covers them, and shows them again once no such view is left. What a feature has hidden itself stays as it is.
    /// </summary>
    public void UpdateHiddenViews()
    {
        var (isCovered, isNarrow, isColumnCovered) = (stack.Pinned.Exists(HidesBelow), false, false);
        foreach (var entry in stack.Entries)
        {
            var wide = entry.Popup.Live()?.SceneObject.GetComponent<TakesWindow>();
            wide?.IsCovered = isNarrow;
            // A view that still comes in is hidden once it stands. What a box dims would be seen on both sides of the screen that it led to,
            // and in the list beside that.
            var isBelowScreen = isNarrow || isColumnCovered && !ReferenceEquals(entry, columns.BesideList);
            var isHidden = (isCovered || isBelowScreen && wide is { OnlyDims: true }) && !ReferenceEquals(entry, columns.List);
            var (isWhole, isInColumn) = (IsWholeScreen(entry), columns.StandsBesideList(entry));
            isNarrow |= isWhole && !isInColumn;
            isColumnCovered |= isWhole && isInColumn;
            if (entry.Stands && entry.IsHidden != isHidden && entry.Popup.Live() is { } view)
            {
                entry.IsHidden = isHidden;
                SetHidden(view, isHidden);
            }
            isCovered |= HidesBelow(entry) || ReferenceEquals(entry, columns.List);
        }
    }

    public static void SetHidden(IVisualCanvasBase? view, bool isHidden)
    {
        if (view.IsNullEngineObj() || view.RootCanvasGroup is not { IsDestroyed: false } group)
            return;
        group.Alpha = isHidden ? 0 : 1;
        group.BlocksRaycasts = !isHidden;
        view.OnHideUnderViewChanged(isHidden);
    }

    private void Sort(List<PopupStackEntry> entries, bool dontNotifyStackChange)
    {
        if (columns.Arrange(entries, bar.View))
            UpdateHiddenViews();
        var attached = FindAttached(entries);
        var (highest, changed) = (0, false);
        for (var i = 0; i < entries.Count; i++)
            changed |= SetOrderSafe(entries[i].Popup, (attached >= 0 && i > attached ? i + 2 : i) * PopupFactory.SortOrderScalor, ref highest);
        changed |= SetOrderSafe(bar.View, attached >= 0 ? (attached + 1) * PopupFactory.SortOrderScalor : -PopupFactory.SortOrderScalor, ref highest);

        // What the hook places may lie below the top of the stack; pinned popups never do.
        if (BeforePinnedPopups?.Invoke(highest) is { } before && before != highest)
            (highest, changed) = (Math.Max(highest, before), true);
        foreach (var entry in stack.Pinned)
            SetOrderSafe(entry.Popup, highest + PopupFactory.SortOrderScalor, ref highest);
        if (AfterPinnedPopups?.Invoke(highest) is { } after && after != highest)
            (highest, changed) = (after, true);

        if (!changed)
            return;
        HighestSortingOrder = highest;
        if (!dontNotifyStackChange)
            Sorted?.Invoke();
    }

    /// <summary>The highest entry that lies below the navigation bar.</summary>
    private static int FindAttached(List<PopupStackEntry> entries)
    {
        var (attached, previous) = (-1, true);
        for (var i = 0; i < entries.Count; i++)
        {
            if (entries[i].Popup.Live() is not { } view || PopupStack.IsMarked(entries[i]))
                continue;
            previous = PopupStack.FindNavAttachmentSettings(view, out var settings) && settings.OverlayAboveNavBar switch
            {
                BooleanStack.Inherit => previous,
                BooleanStack.On => false,
                _ => true,
            };
            if (previous)
                attached = i;
        }
        return attached;
    }

    private static bool SetOrderSafe(IVisualCanvasBase? view, int order, ref int highest)
    {
        if (view.IsNullEngineObj())
            return false;
        highest = Math.Max(highest, order);
        if (view.AttachedCanvas is not { } canvas || canvas.SortingOrder == order)
            return false;
        canvas.SortingOrder = order;
        return true;
    }

    /// <summary>A screen that replaces all below it, unlike a box that asks something there.</summary>
    private bool IsWholeScreen(PopupStackEntry entry) =>
        entry.Stands && !stack.IsLeaving(entry) && entry.Popup.Live() is { } view
        && view.SceneObject.GetComponent<TakesWindow>() is not { OnlyDims: true }
        && (!PopupStack.FindNavAttachmentSettings(view, out var settings) || settings.HideNavBar != BooleanStack.Inherit);

    private bool HidesBelow(PopupStackEntry entry) =>
        entry.Stands && !stack.IsLeaving(entry) && entry.Popup.Live() is { } view
            && stack.FindBooleanInStack(view, static (x, _) => x.HideViewsBelow) == BooleanStack.On;
}
