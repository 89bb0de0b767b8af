using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Lets only parts of a picture in memory change, and everything in them come out as if the whole were painted.
/// Curves are cut at the bounds of a clip, which moves their edges by a hair. So the clip keeps the bounds that it would have without parts:
/// a pixel in the middle of each side belongs to it, and gets its former colour back at the end.
/// </summary>
internal sealed unsafe class PartClip
{
    private readonly SKRegion wanted = new();
    private readonly SKRegion region = new();
    private readonly SKPixmap pixels = new();
    private readonly List<(int X, int Y, uint Color)> lent = [];
    private SKSurface? surface;

    public void Begin(SKSurface on, ReadOnlySpan<SKRectI> parts)
    {
        surface = on;
        wanted.SetEmpty();
        foreach (var part in parts)
            wanted.Op(part, SKRegionOperation.Union);
    }

    /// <summary>Narrows the canvas, whose clip is about to get these bounds.</summary>
    public void Apply(SKRectI bounds)
    {
        region.SetRegion(wanted);
        if (!bounds.IsEmpty)
        {
            surface!.PeekPixels(pixels);
            LendSides(bounds);

            // The clip itself may be a curve, which must not be cut either.
            LendSides(SKRectI.Create(pixels.Width, pixels.Height));
        }
        surface!.Canvas.ClipRegion(region);
    }

    public void End()
    {
        // Drawing may have moved the picture to other memory.
        surface!.PeekPixels(pixels);
        for (var i = lent.Count - 1; i >= 0; i--)
            *At(lent[i].X, lent[i].Y) = lent[i].Color;
        lent.Clear();
        surface = null;
    }

    private void LendSides(SKRectI bounds)
    {
        Lend(bounds.MidX, bounds.Top);
        Lend(bounds.MidX, bounds.Bottom - 1);
        Lend(bounds.Left, bounds.MidY);
        Lend(bounds.Right - 1, bounds.MidY);
    }

    private void Lend(int x, int y)
    {
        if (wanted.Contains(x, y))
            return;
        lent.Add((x, y, *At(x, y)));
        region.Op(new SKRectI(x, y, x + 1, y + 1), SKRegionOperation.Union);
    }

    private uint* At(int x, int y) => (uint*)((byte*)pixels.GetPixels() + (long)y * pixels.RowBytes) + x;
}
