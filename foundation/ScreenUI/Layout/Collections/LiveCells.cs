using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The cells that a layout shows now, by row, and the calls to its provider. A row that fails doesn't affect the others:
/// it is reported once and left out until the next rebuild.
/// </summary>
internal sealed class LiveCells(IContentLayout layout)
{
    private readonly SortedList<int, RectTransform> cells = [];
    private readonly Dictionary<RectTransform, int> rows = [];
    private readonly HashSet<int> marked = [];
    private readonly HashSet<int> broken = [];
    private readonly List<int> chosen = [];
    private bool canNotCount;

    /// <summary>Cells belong to the provider that created them, so they are released before another provider is set.</summary>
    public IContentProvider? Provider
    {
        get;
        set
        {
            if (!ReferenceEquals(field, value))
                Release(0, 0, isRebuild: false);
            field = value;
        }
    }

    public bool HasProvider => !Provider.IsNullEngineObj();
    public int Count => cells.Count;

    /// <summary>The rows of the cells, in ascending order.</summary>
    public IList<int> Rows => cells.Keys;
    public IList<RectTransform> Cells => cells.Values;
    public IEnumerator<KeyValuePair<int, RectTransform>> Enumerator => cells.GetEnumerator();

    public RectTransform? At(int row) => cells.GetValueOrDefault(row);

    public bool TryGetRow(RectTransform? cell, out int row)
    {
        row = -1;
        return cell is not null && rows.TryGetValue(cell, out row);
    }

    public int RowOf(RectTransform? cell) => TryGetRow(cell, out var row) ? row : -1;

    public bool Has(int row) => cells.ContainsKey(row);

    public int AskCount()
    {
        try
        {
            return HasProvider ? Math.Max(Provider!.OnCount(layout), 0) : 0;
        }
        catch (Exception e)
        {
            if (!canNotCount)
                Report(e, "counting");
            canNotCount = true;
            return 0;
        }
    }

    /// <summary>Lets rows that failed be tried again, and marks all cells to be filled.</summary>
    public void BeginRebuild()
    {
        broken.Clear();
        canNotCount = false;
        MarkAll();
    }

    public void Mark(int row) => marked.Add(row);

    public void MarkAll()
    {
        for (var i = 0; i < cells.Count; i++)
            marked.Add(cells.Keys[i]);
    }

    /// <summary>Gets the row's cell from the provider and puts it below the parent. Returns null when the row fails.</summary>
    public RectTransform? Insert(int row, Transform parent)
    {
        if (broken.Contains(row))
            return null;
        RectTransform? cell = null;
        try
        {
            cell = Provider!.OnInsert(layout, row);
            if (cell == null)
                throw new InvalidOperationException("The provider gave no cell.");
            cell.SetParent(parent, worldPositionStays: false);
            cells.Add(row, cell);
            rows[cell] = row;
            return cell;
        }
        catch (Exception e)
        {
            broken.Add(row);
            Report(e, $"making row {row}");
            return null;
        }
    }

    public void Fill(int row)
    {
        marked.Remove(row);
        try
        {
            Provider!.OnUpdate(layout, cells[row], row);
        }
        catch (Exception e)
        {
            Report(e, $"filling row {row}");
        }
    }

    public int FillMarked()
    {
        if (marked.Count == 0)
            return 0;
        for (var i = 0; i < cells.Count; i++)
        {
            if (marked.Contains(cells.Keys[i]))
                chosen.Add(cells.Keys[i]);
        }
        marked.Clear();
        var count = chosen.Count;
        for (var i = 0; i < count; i++)
            Fill(chosen[i]);
        chosen.Clear();
        return count;
    }

    /// <summary>
    /// Releases the cells outside a range of rows and, in a rebuild, those that must be created again. Cells that were destroyed are removed.
    /// </summary>
    public int Release(int first, int end, bool isRebuild)
    {
        for (var i = 0; i < cells.Count; i++)
        {
            var row = cells.Keys[i];
            if (row < first || row >= end || cells.Values[i].IsDestroyed || isRebuild && MustBeRemade(row))
                chosen.Add(row);
        }
        var count = chosen.Count;
        for (var i = 0; i < count; i++)
            Release(chosen[i]);
        chosen.Clear();
        return count;
    }

    public void Release(int row)
    {
        var cell = cells[row];
        cells.Remove(row);
        rows.Remove(cell);
        marked.Remove(row);
        if (cell.IsDestroyed)
            return;
        // Deselects an element in the cell, because keys must not press anything that is out of sight.
        if (cell.Host.Part<EventSystem>() is { Selected: { } selected } events && selected.Transform.IsChildOf(cell))
            events.Selected = null;
        if (!HasProvider)
        {
            cell.SceneObject.DestroyNow();
            return;
        }
        if (cell.TryGetAncestor<ScrollViewBase>(out var view))
            view.RewindWithin(cell);
        try
        {
            Provider!.OnDelete(layout, cell, row);
        }
        catch (Exception e)
        {
            Report(e, $"taking back row {row}");
        }
    }

    /// <summary>Adapts the cells when rows were added before a row, or removed just before it: the cells after it keep their items and get new rows.</summary>
    public void Renumber(int from, int by)
    {
        for (var row = from + by; row < from; row++)
        {
            if (Has(row))
                Release(row);
        }
        var all = cells.ToArray();
        cells.Clear();
        foreach (var (row, cell) in all)
        {
            rows[cell] = row >= from ? row + by : row;
            cells.Add(rows[cell], cell);
        }
        marked.Clear();
        MarkAll();
    }

    public bool MustBeRemade(int row)
    {
        try
        {
            return Provider!.OnElementNeedsDelete(layout, cells[row], row);
        }
        catch (Exception e)
        {
            Report(e, $"looking at row {row}");
            return false;
        }
    }

    private void Report(Exception e, string doing) => Log.Exception(e, $"{layout} fed by {Provider}, {doing}");
}
