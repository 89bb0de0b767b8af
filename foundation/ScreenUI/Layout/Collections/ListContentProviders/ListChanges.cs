using System.Collections.Specialized;

namespace Brindle;

internal static class ListChanges
{
    /// <summary>When the number of rows changes, the list is rebuilt; replaced and moved items need only their own rows updated.</summary>
    public static void Show(IContentLayout layout, NotifyCollectionChangedEventArgs e)
    {
        if (e.Action is not (NotifyCollectionChangedAction.Replace or NotifyCollectionChangedAction.Move))
        {
            layout.MarkForRebuild();
            return;
        }
        if (layout.IsMarkedForRebuild)
            return;
        // An item that moves far shifts all items between its two places.
        var (first, last) = (Math.Min(e.NewStartingIndex, e.OldStartingIndex), Math.Max(e.NewStartingIndex, e.OldStartingIndex));
        for (var row = first; row < last + Math.Max(e.NewItems?.Count ?? 0, 1); row++)
            layout.MarkVisibleIndexForUpdate(row);
    }
}
