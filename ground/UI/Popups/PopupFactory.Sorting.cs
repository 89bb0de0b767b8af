using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    /// <summary>The step between the orders of neighbouring views.</summary>
    public const int SortOrderScalor = 10;

    private bool stackIsSorting;

    /// <summary>Given the highest order so far, before the pinned popups have theirs; answers the highest one with its own.</summary>
    public Func<int, int>? OnStackOrderUpdatedBeforePinnedPopups { get; set; }
    public Func<int, int>? OnStackOrderUpdatedAfterPinnedPopups { get; set; }

    public int HighestSortingOrder { get; set; }

    /// <summary>
    /// Sorts the stack from the bottom, the navigation bar above the highest screen that wants it there, and the pinned popups above all.
    /// </summary>
    private void UpdateStackSortOrder(bool dontNotifyStackChange = false)
    {
        if (stackIsSorting)
            return;
        stackIsSorting = true;
        var entries = host.Lists.Take<PopupStackEntry>();
        try
        {
            entries.AddRange(popupStack);
            entries.Reverse();
            Sort(entries, dontNotifyStackChange);
        }
        finally
        {
            host.Lists.Give(entries);
            stackIsSorting = false;
        }
    }

    private void Sort(List<PopupStackEntry> entries, bool dontNotifyStackChange)
    {
        ArrangeColumns(entries);
        var attached = FindAttached(entries);
        var (highest, changed) = (0, false);
        for (var i = 0; i < entries.Count; i++)
            changed |= SetOrderSafe(entries[i].Popup, (attached >= 0 && i > attached ? i + 2 : i) * SortOrderScalor, ref highest);
        changed |= SetOrderSafe(navBarView, attached >= 0 ? (attached + 1) * SortOrderScalor : -SortOrderScalor, ref highest);

        // What the hook places may lie below the top of the stack; pinned popups never do.
        if (OnStackOrderUpdatedBeforePinnedPopups?.Invoke(highest) is { } before && before != highest)
            (highest, changed) = (Math.Max(highest, before), true);
        foreach (var entry in pinnedPopups)
            SetOrderSafe(entry.Popup, highest + SortOrderScalor, ref highest);
        if (OnStackOrderUpdatedAfterPinnedPopups?.Invoke(highest) is { } after && after != highest)
            (highest, changed) = (after, true);

        if (!changed)
            return;
        HighestSortingOrder = highest;
        if (!dontNotifyStackChange)
            NotifyStackChanged();
    }

    /// <summary>The highest entry that lies below the navigation bar.</summary>
    private static int FindAttached(List<PopupStackEntry> entries)
    {
        var (attached, previous) = (-1, true);
        for (var i = 0; i < entries.Count; i++)
        {
            if (entries[i].Popup.Live() is not { } view || IsMarked(entries[i]))
                continue;
            previous = FindNavAttachmentSettings(view, out var settings) && settings.OverlayAboveNavBar switch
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

    /// <summary>A view's own wish, else that of the highest view that has one.</summary>
    public BooleanStack FindBooleanInStack(
        IVisualCanvasBase popup, Func<NavigationBarAttachmentSettings, IVisualCanvasBase, BooleanStack> predicate, BooleanStack defaultValue = BooleanStack.Off)
    {
        if (FindNavAttachmentSettings(popup, out var own) && predicate(own, popup) is not BooleanStack.Inherit and var wish)
            return wish;
        foreach (var entry in popupStack)
        {
            if (entry.Popup.Live() is { } view && !ReferenceEquals(view, popup) && !IsMarked(entry) && FindNavAttachmentSettings(view, out var found)
                && predicate(found, view) is not BooleanStack.Inherit and var inherited)
                return inherited;
        }
        return defaultValue;
    }

    /// <summary>
    /// Hides what lies below a view that covers all, and shows it again once no such view is left. What a feature has hidden itself stays as it is.
    /// </summary>
    private void UpdateHiddenViews()
    {
        var (isCovered, isNarrow) = (pinnedPopups.Exists(HidesBelow), false);
        foreach (var entry in popupStack)
        {
            var wide = entry.Popup.Live()?.SceneObject.GetComponent<TakesWindow>();
            wide?.IsCovered = isNarrow;
            // One that still comes in is hidden when it stands. What a box dims would be seen on both sides of the screen that it led to.
            var isHidden = (isCovered || isNarrow && wide is { OnlyDims: true }) && !ReferenceEquals(entry, list);
            isNarrow |= IsWholeScreen(entry) && !StandsBesideList(entry);
            if (entry.Stands && entry.IsHidden != isHidden && entry.Popup.Live() is { } view)
            {
                entry.IsHidden = isHidden;
                SetHidden(view, isHidden);
            }
            isCovered |= HidesBelow(entry) || ReferenceEquals(entry, list);
        }
    }

    /// <summary>It stands in place of all that lies below, and doesn't only ask something there.</summary>
    private bool IsWholeScreen(PopupStackEntry entry) =>
        entry.Stands && !IsLeaving(entry) && entry.Popup.Live() is { } view
        && view.SceneObject.GetComponent<TakesWindow>() is not { OnlyDims: true } && (!FindNavAttachmentSettings(view, out var settings) || settings.HideNavBar != BooleanStack.Inherit);

    private bool HidesBelow(PopupStackEntry entry) =>
        entry.Stands && !IsLeaving(entry) && entry.Popup.Live() is { } view && FindBooleanInStack(view, static (x, _) => x.HideViewsBelow) == BooleanStack.On;

    /// <summary>Hides every other view of the stack, or shows it again.</summary>
    public void HideBelowViews(IVisualCanvasBase popup, bool entering)
    {
        foreach (var entry in popupStack)
        {
            if (!ReferenceEquals(entry.Popup, popup))
                SetHidden(entry.Popup, entering);
        }
    }

    public List<(IVisualCanvasBase View, bool IsHidden)> SaveBelowViewStatus(IVisualCanvasBase popup, bool entering) =>
        [.. popupStack.Select(x => x.Popup.Live()).OfType<IVisualCanvasBase>()
            .Where(x => !ReferenceEquals(x, popup) && x.RootCanvasGroup != null).Select(x => (x, x.RootCanvasGroup!.Alpha == 0))];

    public void RestoreBelowViewStatus(List<(IVisualCanvasBase View, bool IsHidden)> savedStatus)
    {
        foreach (var (view, isHidden) in savedStatus)
            SetHidden(view, isHidden);
    }

    private static void SetHidden(IVisualCanvasBase? view, bool isHidden)
    {
        if (view.IsNullEngineObj() || view.RootCanvasGroup is not { IsDestroyed: false } group)
            return;
        group.Alpha = isHidden ? 0 : 1;
        group.BlocksRaycasts = !isHidden;
        view.OnHideUnderViewChanged(isHidden);
    }
}
