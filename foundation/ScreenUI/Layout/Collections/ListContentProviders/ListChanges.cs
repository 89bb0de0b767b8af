using System.Collections.Specialized;

namespace Brindle;

internal static class ListChanges
{
    /// <summary>New numbers of rows need a rebuild; replaced and moved items only their own rows.</summary>
    public static void Show(IContentLayout layout, NotifyCollectionChangedEventArgs e)
    {
        if (e.Action is not (NotifyCollectionChangedAction.Replace or NotifyCollectionChangedAction.Move))
        {
            layout.MarkForRebuild();
            return;
        }
        if (layout.IsMarkedForRebuild)
            return;
        // An item that moves far pushes all between its two places.
        var (first, last) = (Math.Min(e.NewStartingIndex, e.OldStartingIndex), Math.Max(e.NewStartingIndex, e.OldStartingIndex));
        for (var row = first; row < last + Math.Max(e.NewItems?.Count ?? 0, 1); row++)
            layout.MarkVisibleIndexForUpdate(row);
    }
}
