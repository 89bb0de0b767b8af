using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Lets only parts of a picture in memory change, and everything in them come out as if the whole were painted.
/// Edges are cut at the bounds of a clip, which moves them by a hair. So the clip keeps the bounds that it would have without parts:
/// pixels at its sides belong to it, and get their former colours back at the end.
/// Where a clip is a plain rect, smooth edges are rounded in another way. So it never is one: a corner is left out, and painted later.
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

    /// <summary>Begins another clip. Clip as if there were no parts, then call <see cref="Apply"/>.</summary>
    public void Start()
    {
        region.SetRegion(wanted);

        // Drawing may have moved the picture to other memory.
        surface!.PeekPixels(pixels);
        Keep();
    }

    /// <summary>Call it after each step of the clip: all of them are to have the bounds that they have now.</summary>
    public void Keep()
    {
        var canvas = surface!.Canvas;
        var bounds = canvas.DeviceClipBounds;
        corner = SKRectI.Empty;
        if (bounds.IsEmpty)
            return;
        if (canvas.IsClipRect)
        {
            // If its neighbour isn't painted either, the parts are no plain rect by themselves.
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
