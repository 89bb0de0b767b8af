using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Limits painting to the changed rects of a picture in memory. These look exactly as if the whole picture were painted.
/// The graphics library cuts edges at the bounds of a clip, which moves them slightly. So the clip keeps the bounds that it would have for everything:
/// it includes pixels at its sides, which get their former colours back at the end.
/// If a clip is a plain rect, smooth edges are rounded differently. So the clip never is one: a corner pixel is left out, and painted later.
/// </summary>
internal sealed unsafe class DirtyRegionClip
{
    private readonly SKRegion dirty = new();
    private readonly SKRegion region = new();
    private readonly SKPixmap pixels = new();
    private readonly List<(SKRectI Area, int At)> savedAreas = [];
    private uint[] savedPixels = [];
    private int savedCount;
    private SKSurface? surface;
    private SKRectI corner;

    /// <summary>The rects to paint.</summary>
    public List<SKRectI> Rects { get; } = [];

    /// <summary>Pixels that are still to be painted after <see cref="End"/>, as rects of their own.</summary>
    public List<SKRectI> Remaining { get; } = [];

    public void Begin(SKSurface on, ReadOnlySpan<SKRectI> changed)
    {
        surface = on;
        Rects.Clear();
        Rects.AddRange(changed);
        Remaining.Clear();
        dirty.SetEmpty();
        foreach (var rect in Rects)
            dirty.Op(rect, SKRegionOperation.Union);
    }

    /// <summary>Begins another clip. Then limit the canvas as if everything were painted, and call <see cref="Apply"/>.</summary>
    public void Start()
    {
        region.SetRegion(dirty);

        // Drawing may have moved the picture to other memory.
        surface!.PeekPixels(pixels);
        KeepBounds();
    }

    /// <summary>Call it after each step that limits the canvas, so that the clip keeps the bounds that the canvas has then.</summary>
    public void KeepBounds()
    {
        var canvas = surface!.Canvas;
        var bounds = canvas.DeviceClipBounds;
        corner = SKRectI.Empty;
        if (bounds.IsEmpty)
            return;
        if (canvas.IsClipRect)
        {
            // Only needed if the pixel and its neighbour are painted: otherwise the region is no plain rect.
            if (dirty.Contains(bounds.Right - 1, bounds.Top) && dirty.Contains(bounds.Right - 2, bounds.Top))
                corner = SKRectI.Create(bounds.Right - 1, bounds.Top, 1, 1);
            SavePixels(SKRectI.Create(bounds.Left, bounds.Top, 1, 1));
            SavePixels(SKRectI.Create(bounds.Right - 1, bounds.Bottom - 1, 1, 1));
            return;
        }
        SavePixels(bounds with { Bottom = bounds.Top + 1 });
        SavePixels(bounds with { Top = bounds.Bottom - 1 });
        SavePixels(bounds with { Right = bounds.Left + 1 });
        SavePixels(bounds with { Left = bounds.Right - 1 });
    }

    public void Apply()
    {
        if (!corner.IsEmpty)
        {
            region.Op(corner, SKRegionOperation.Difference);
            if (!Remaining.Contains(corner))
                Remaining.Add(corner);
        }
        surface!.Canvas.ClipRegion(region);
    }

    public void End()
    {
        surface!.PeekPixels(pixels);
        for (var i = savedAreas.Count - 1; i >= 0; i--)
            Copy(savedAreas[i].Area, savedAreas[i].At, isBack: true);
        savedAreas.Clear();
        savedCount = 0;
        surface = null;
    }

    /// <summary>Saves the pixels outside the rects to paint, which are restored at the end.</summary>
    private void SavePixels(SKRectI area, int next = 0)
    {
        if (area.Width <= 0 || area.Height <= 0)
            return;
        for (; next < Rects.Count; next++)
        {
            var painted = SKRectI.Intersect(area, Rects[next]);
            if (painted.IsEmpty)
                continue;
            SavePixels(area with { Bottom = painted.Top }, next + 1);
            SavePixels(area with { Top = painted.Bottom }, next + 1);
            SavePixels(painted with { Left = area.Left, Right = painted.Left }, next + 1);
            SavePixels(painted with { Left = painted.Right, Right = area.Right }, next + 1);
            return;
        }
        region.Op(area, SKRegionOperation.Union);
        savedAreas.Add((area, savedCount));
        savedCount += area.Width * area.Height;
        if (savedPixels.Length < savedCount)
            Array.Resize(ref savedPixels, savedCount * 2);
        Copy(area, savedAreas[^1].At, isBack: false);
    }

    private void Copy(SKRectI area, int at, bool isBack)
    {
        for (var y = area.Top; y < area.Bottom; y++, at += area.Width)
        {
            var shown = new Span<uint>(At(area.Left, y), area.Width);
            var kept = savedPixels.AsSpan(at, area.Width);
            if (isBack)
                kept.CopyTo(shown);
            else
                shown.CopyTo(kept);
        }
    }

    private uint* At(int x, int y) => (uint*)((byte*)pixels.GetPixels() + (long)y * pixels.RowBytes) + x;
}
