using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The cells that a layout shows now, by row, and its dealings with the provider. One bad row spoils no list:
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

    /// <summary>Cells belong to who made them: before another provider comes, they go back.</summary>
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

    /// <summary>Ascending.</summary>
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

    /// <summary>Rows that failed get another chance, and all cells are filled again.</summary>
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

    /// <summary>Asks for the row's cell and puts it under the parent. None when the row can't be made.</summary>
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

    /// <summary>Gives back the cells outside a range of rows and, in a rebuild, those that must be made again. Cells that somebody destroyed are forgotten.</summary>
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
        // Nobody presses by key what went out of sight.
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

    /// <summary>Rows came in front of a row, or the rows just before it went away: the cells behind keep their items and get new rows.</summary>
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
