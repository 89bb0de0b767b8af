using System.Runtime.InteropServices;

namespace Brindle;

/// <summary>
/// The known lengths of a list's rows, with one entry for each run of equal rows. A row that was never measured
/// has the length of its run. Positions don't include paddings and spacings; those of changed runs are computed again when needed.
/// </summary>
public sealed class ListLayoutGroupCachedLayout
{
    /// <summary>Equal rows from a key row up to the next run's key.</summary>
    private record struct Run(int Key, float Size, float Position);

    private readonly List<Run> runs = [];

    /// <summary>The first run whose position may be out of date.</summary>
    private int dirty;

    /// <summary>The number of rows in the table.</summary>
    public int CacheCount { get; private set; }

    /// <summary>The largest size across that was ever measured.</summary>
    public float CrossTotalSize { get; private set; }

    public int RunCount => runs.Count;

    /// <summary>The length of all rows together.</summary>
    public float MainTotalSize
    {
        get
        {
            if (runs.Count == 0)
                return 0;
            Refresh(runs.Count - 1);
            return runs[^1].Position + LengthOf(runs.Count - 1);
        }
    }

    public void Clear()
    {
        runs.Clear();
        (CacheCount, CrossTotalSize, dirty) = (0, 0, 0);
    }

    public void ResizeCache(int count)
    {
        CacheCount = count;
        while (runs.Count > 0 && runs[^1].Key >= count)
            runs.RemoveAt(runs.Count - 1);
        dirty = Math.Min(dirty, runs.Count);
    }

    public void AddCross(float size) => CrossTotalSize = Math.Max(CrossTotalSize, size);

    /// <summary>Stores the length of a measured row. Returns true when that changes the table.</summary>
    public bool AddMain(int index, float size)
    {
        var at = Find(index);
        if (at < 0)
        {
            CacheCount = Math.Max(CacheCount, index + 1);
            at = FirstBehind(index);
            runs.Insert(at, new(index, size, 0));
        }
        else if (runs[at].Size == size)
        {
            return false;
        }
        else
        {
            if (EndOf(at) > index + 1)
                runs.Insert(at + 1, new(index + 1, runs[at].Size, 0));
            if (runs[at].Key == index)
                runs[at] = new(index, size, 0);
            else
                runs.Insert(++at, new(index, size, 0));
        }

        dirty = Math.Min(dirty, at);
        Merge(at);
        Merge(at - 1);
        return true;
    }

    /// <summary>
    /// Adapts the table when rows were added before a row, or removed just before it. New rows have their neighbours' length until they are measured.
    /// </summary>
    public void Renumber(int from, int by)
    {
        var sizeThere = GetSize(from);
        for (var i = 0; i < runs.Count; i++)
        {
            var key = runs[i].Key;
            runs[i] = runs[i] with { Key = key >= from ? key + by : Math.Min(key, Math.Max(from + by, 0)) };
        }
        for (var i = runs.Count - 2; i >= 0; i--)
        {
            if (runs[i].Key >= runs[i + 1].Key)
                runs.RemoveAt(i);
        }
        (CacheCount, dirty) = (Math.Max(CacheCount + by, 0), 0);
        if (by > 0 && sizeThere >= 0 && !IsCached(from))
            AddMain(from, sizeThere);
    }

    public bool IsCached(int index) => Find(index) >= 0;

    /// <summary>Returns -1 when no run contains the row.</summary>
    public float GetSize(int index) => Find(index) is >= 0 and var at ? runs[at].Size : -1;

    /// <summary>Returns -1 when no run contains the row.</summary>
    public float GetPosition(int index) => TryGetPositionAndSize(index, out var position, out _) ? position : -1;

    public bool TryGetPositionAndSize(int index, out float position, out float size)
    {
        (position, size) = (0, 0);
        var at = Find(index);
        if (at < 0)
            return false;
        Refresh(at);
        var run = runs[at];
        (position, size) = (run.Position + (index - run.Key) * run.Size, run.Size);
        return true;
    }

    /// <summary>A row that only touches the view's edge counts as inside.</summary>
    public bool IsInsideView(int index, float starting, float spacing, float viewMin, float viewMax, bool bypassCacheFailure)
    {
        if (!TryGetPositionAndSize(index, out var position, out var size))
            return bypassCacheFailure;
        var start = starting + position + index * spacing;
        return start + size >= viewMin && start <= viewMax;
    }

    /// <summary>Returns the first row in view and the one after the last, or (-1, 0) when no row is in view.</summary>
    public (int First, int End) FindVisibleIndex(float starting, float spacing, float viewMin, float viewMax)
    {
        if (runs.Count == 0)
            return (-1, 0);

        // The first row that ends at or after the start of the view, then the first one that starts after its end.
        var first = Search(starting, spacing, viewMin, isEnd: true);
        var end = Search(starting, spacing, viewMax, isEnd: false);
        return first < end ? (first, end) : (-1, 0);
    }

    private int Search(float starting, float spacing, float edge, bool isEnd)
    {
        var (low, high) = (runs[0].Key, CacheCount);
        while (low < high)
        {
            var middle = low + (high - low) / 2;
            TryGetPositionAndSize(middle, out var position, out var size);
            var start = starting + position + middle * spacing;
            if (isEnd ? start + size >= edge : start > edge)
                high = middle;
            else
                low = middle + 1;
        }
        return low;
    }

    /// <summary>Returns the run that contains a row, or -1.</summary>
    private int Find(int index) => index < CacheCount ? FirstBehind(index) - 1 : -1;

    private int FirstBehind(int index)
    {
        var (low, high) = (0, runs.Count);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (runs[middle].Key > index)
                high = middle;
            else
                low = middle + 1;
        }
        return low;
    }

    private int EndOf(int at) => at + 1 < runs.Count ? runs[at + 1].Key : CacheCount;

    private float LengthOf(int at) => runs[at].Size * (EndOf(at) - runs[at].Key);

    private void Merge(int at)
    {
        if (at >= 0 && at + 1 < runs.Count && runs[at].Size == runs[at + 1].Size)
            runs.RemoveAt(at + 1);
    }

    private void Refresh(int upTo)
    {
        if (upTo < dirty)
            return;
        var all = CollectionsMarshal.AsSpan(runs);
        for (; dirty <= upTo; dirty++)
            all[dirty].Position = dirty == 0 ? 0 : all[dirty - 1].Position + LengthOf(dirty - 1);
    }
}
