using Nightlore.Engine;

namespace Brindle;

public abstract partial class VirtualLayout
{
    /// <summary>The most notches to scroll in search of a row, more than any row is long.</summary>
    private const int MostNotches = 40;

    /// <summary>The number of rows side by side.</summary>
    private protected virtual int Across => 1;

    /// <summary>True when the first row is at the far end.</summary>
    private protected virtual bool IsReversed => false;

    /// <summary>A small list in a row of another one is a part of that row.</summary>
    bool IPassedByTab.IsPassed => Transform.TryGetAncestor<ScrollViewBase>(out var view) && view.IsScrolledBy(Main == 0 ? Key.Right : Key.Down)
        && !(Transform.TryGetAncestor<VirtualLayout>(out var around) && around.Transform.IsChildOf(view.Transform));

    /// <summary>While the player selects by keys, arrows go from cell to cell, and the list follows. Otherwise the scroll view handles them.</summary>
    public bool ScrollByKey(Key key)
    {
        if (key is not (Key.Left or Key.Right or Key.Up or Key.Down))
            return false;
        var events = Host.Part<EventSystem>();
        var at = RowAround(events.Selected);
        if (events.ShowsFocus && Cells.At(at) is { } around && events.Focus.WalkToward(key, around.SceneObject))
            return true;
        if (!events.ShowsFocus || !Transform.TryGetAncestor<ScrollViewBase>(out var view))
            return false;
        // Rows without anything to select are scrolled into view and passed.
        while (TryGetNeighbour(at, key, out at))
        {
            for (var i = 0; !Cells.Has(at) && i < MostNotches; i++)
            {
                view.ScrollByKey(key);
                RunPass();
            }
            if (Cells.At(at) is not { } cell)
                return false;
            view.Reveal(cell);
            if (events.Focus.WalkToward(key, cell.SceneObject))
                return true;
            if (cell.SceneObject.GetComponentsInChildren<Selectable>().Find(static x => x.IsRunning && x.IsInteractable) is { } beside)
            {
                events.Selected = beside.SceneObject;
                return true;
            }
        }
        return false;
    }

    /// <summary>Returns what the row around an object shows, or null.</summary>
    public object? KeyAround(SceneObject item) => RowAround(item) is >= 0 and var row ? (Cells.Provider.Live() as IListContentProvider)?.KeyAt(row) : null;

    /// <summary>Scrolls to the row that shows an item, wherever it is now, or to a row after it, and returns its cell. Returns null if there is none.</summary>
    public RectTransform? FindCell(object key, int after = 0)
    {
        if (Cells.Provider.Live() is not IListContentProvider list)
            return null;
        RunPass();
        var row = Enumerable.Range(0, list.Count).FirstOrDefault(x => key.Equals(list.KeyAt(x)), -1);
        if (row < 0 || (row += after) >= list.Count)
            return null;
        if (Cells.Has(row) || !Transform.TryGetAncestor<ScrollViewBase>(out var view))
            return Cells.At(row);
        var isBefore = row < Cells.Rows.FirstOrDefault() != IsReversed;
        for (var i = 0; !Cells.Has(row) && i < MostNotches; i++)
        {
            view.ScrollByKey(Main == 0 ? isBefore ? Key.Left : Key.Right : isBefore ? Key.Up : Key.Down);
            RunPass();
        }
        return Cells.At(row);
    }

    private int RowAround(SceneObject? item)
    {
        var at = item?.Transform;
        while (at is not null && !ReferenceEquals(at.Parent, Transform))
            at = at.Parent;
        return Cells.RowOf(at as RectTransform);
    }

    /// <summary>Finds the next row in a direction. The last line may be shorter than the others.</summary>
    private bool TryGetNeighbour(int row, Key key, out int neighbour)
    {
        neighbour = -1;
        var (axis, step) = key switch { Key.Left => (0, -1), Key.Right => (0, 1), Key.Up => (1, -1), Key.Down => (1, 1), _ => (-1, 0) };
        if (row < 0 || axis < 0)
            return false;
        var last = Cells.AskCount() - 1;
        if (axis != Main)
            neighbour = (row + step) / Across == row / Across ? row + step : -1;
        else if (row / Across + (IsReversed ? -step : step) is var line && line >= 0 && line <= last / Across)
            neighbour = Math.Min(line * Across + row % Across, last);
        return neighbour >= 0 && neighbour <= last && neighbour != row;
    }
}
