using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Limits painting to some parts of a picture in memory. These parts look exactly as if the whole picture were painted.
/// The graphics library cuts edges at the bounds of a clip, which moves them slightly. So the clip keeps the bounds that it would have without parts:
/// it includes pixels at its sides, which get their former colours back at the end.
/// If a clip is a plain rect, smooth edges are rounded differently. So the clip never is one: a corner pixel is left out, and painted later.
/// </summary>
internal sealed unsafe class PartClip
{
    private readonly SKRegion wanted = new();
    private readonly SKRegion region = new();
    private readonly SKPixmap pixels = new();
    private readonly List<(SKRectI Area, int At)> lent = [];
    private uint[] colors = [];
    private int count;
    private SKSurface? surface;
    private SKRectI corner;

    /// <summary>The parts to paint.</summary>
    public List<SKRectI> Parts { get; } = [];

    /// <summary>Pixels that are still to be painted after <see cref="End"/>, as parts of their own.</summary>
    public List<SKRectI> LeftOut { get; } = [];

    public void Begin(SKSurface on, ReadOnlySpan<SKRectI> changed)
    {
        surface = on;
        Parts.Clear();
        Parts.AddRange(changed);
        LeftOut.Clear();
        wanted.SetEmpty();
        foreach (var part in Parts)
            wanted.Op(part, SKRegionOperation.Union);
    }

    /// <summary>Begins another clip. Then limit the canvas as if there were no parts, and call <see cref="Apply"/>.</summary>
    public void Start()
    {
        region.SetRegion(wanted);

        // Drawing may have moved the picture to other memory.
        surface!.PeekPixels(pixels);
        Keep();
    }

    /// <summary>Call it after each step that limits the canvas, so that the clip keeps the bounds that the canvas has then.</summary>
    public void Keep()
    {
        var canvas = surface!.Canvas;
        var bounds = canvas.DeviceClipBounds;
        corner = SKRectI.Empty;
        if (bounds.IsEmpty)
            return;
        if (canvas.IsClipRect)
        {
            // Only needed if the pixel and its neighbour are painted: otherwise the parts don't form a plain rect.
            if (wanted.Contains(bounds.Right - 1, bounds.Top) && wanted.Contains(bounds.Right - 2, bounds.Top))
                corner = SKRectI.Create(bounds.Right - 1, bounds.Top, 1, 1);
            Lend(SKRectI.Create(bounds.Left, bounds.Top, 1, 1));
            Lend(SKRectI.Create(bounds.Right - 1, bounds.Bottom - 1, 1, 1));
            return;
        }
        Lend(bounds with { Bottom = bounds.Top + 1 });
        Lend(bounds with { Top = bounds.Bottom - 1 });
        Lend(bounds with { Right = bounds.Left + 1 });
        Lend(bounds with { Left = bounds.Right - 1 });
    }

    public void Apply()
    {
        if (!corner.IsEmpty)
        {
            region.Op(corner, SKRegionOperation.Difference);
            if (!LeftOut.Contains(corner))
                LeftOut.Add(corner);
        }
        surface!.Canvas.ClipRegion(region);
    }

    public void End()
    {
        surface!.PeekPixels(pixels);
        for (var i = lent.Count - 1; i >= 0; i--)
            Copy(lent[i].Area, lent[i].At, isBack: true);
        lent.Clear();
        count = 0;
        surface = null;
    }

    /// <summary>Saves the pixels outside the wanted parts, which are restored at the end.</summary>
    private void Lend(SKRectI area, int next = 0)
    {
        if (area.Width <= 0 || area.Height <= 0)
            return;
        for (; next < Parts.Count; next++)
        {
            var painted = SKRectI.Intersect(area, Parts[next]);
            if (painted.IsEmpty)
                continue;
            Lend(area with { Bottom = painted.Top }, next + 1);
            Lend(area with { Top = painted.Bottom }, next + 1);
            Lend(painted with { Left = area.Left, Right = painted.Left }, next + 1);
            Lend(painted with { Left = painted.Right, Right = area.Right }, next + 1);
            return;
        }
        region.Op(area, SKRegionOperation.Union);
        lent.Add((area, count));
        count += area.Width * area.Height;
        if (colors.Length < count)
            Array.Resize(ref colors, count * 2);
        Copy(area, lent[^1].At, isBack: false);
    }

    private void Copy(SKRectI area, int at, bool isBack)
    {
        for (var y = area.Top; y < area.Bottom; y++, at += area.Width)
        {
            var shown = new Span<uint>(At(area.Left, y), area.Width);
            var kept = colors.AsSpan(at, area.Width);
            if (isBack)
                kept.CopyTo(shown);
            else
                shown.CopyTo(kept);
        }
    }

    private uint* At(int x, int y) => (uint*)((byte*)pixels.GetPixels() + (long)y * pixels.RowBytes) + x;
}
