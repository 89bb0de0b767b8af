using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A few rects that cover everything that changed on a target. Rects near each other are merged, because each is painted separately.</summary>
internal sealed class DirtyRegion
{
    private const int MaxRects = 8;

    /// <summary>The cost of one more rect, counted in pixels that may be painted needlessly instead.</summary>
    private const long Overhead = 4000;

    public List<SKRectI> Rects { get; } = [];

    /// <summary>The bounds of the target.</summary>
    public SKRectI Bounds { get; private set; }

    public bool IsEmpty => Rects.Count == 0;

    /// <summary>The area of all rects in pixels. Where rects overlap, pixels count twice.</summary>
    public long Area
    {
        get
        {
            var sum = 0L;
            foreach (var rect in Rects)
                sum += AreaOf(rect);
            return sum;
        }
    }

    public void Clear(SKRectI all)
    {
        Rects.Clear();
        Bounds = all;
    }

    public void Add(SKRectI rect)
    {
        rect = SKRectI.Intersect(rect, Bounds);
        if (rect.IsEmpty)
            return;
        for (var i = 0; i < Rects.Count; i++)
        {
            if (Rects[i].Contains(rect))
                return;
        }

        // The merged rect may be near another one, so the search is repeated.
        while (FindCheapestMerge(rect, out var merged) is var best and >= 0)
        {
            rect = merged;
            Rects[best] = Rects[^1];
            Rects.RemoveAt(Rects.Count - 1);
        }
        Rects.Add(rect);
    }

    /// <summary>Returns the index of the rect that can be merged with this one at the least cost; -1 if it is cheaper to keep them apart.</summary>
    private int FindCheapestMerge(SKRectI rect, out SKRectI merged)
    {
        var (best, least) = (-1, Rects.Count >= MaxRects ? long.MaxValue : Overhead);
        merged = rect;
        for (var i = 0; i < Rects.Count; i++)
        {
            var union = SKRectI.Union(Rects[i], rect);
            var cost = AreaOf(union) - AreaOf(Rects[i]) - AreaOf(rect);
            if (cost > least)
                continue;
            (best, least, merged) = (i, cost, union);
        }
        return best;
    }

    private static long AreaOf(SKRectI box) => (long)box.Width * box.Height;
}
