using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Lines and curves to fill, line or clip with. Build it once and keep it; drawing it again is cheap.</summary>
public sealed class VectorPath : IDisposable
{
    private static ulong shapes;

    private readonly SKPathBuilder builder = new();
    private SKPath? built;
    private Rect reach;

    /// <summary>Whether there is a hole where parts overlap an even number of times.</summary>
    public bool EvenOdd
    {
        get => builder.FillType == SKPathFillType.EvenOdd;
        set
        {
            builder.FillType = value ? SKPathFillType.EvenOdd : SKPathFillType.Winding;
            Forget();
        }
    }

    public Rect Bounds => ToRect(Built.TightBounds);

    internal SKPath Built
    {
        get
        {
            if (built is null)
            {
                built = builder.Snapshot();
                Look = Interlocked.Increment(ref shapes);
                reach = ToRect(built.Bounds);
            }
            return built;
        }
    }

    /// <summary>A number that changes whenever the shape changes.</summary>
    internal ulong Look
    {
        get
        {
            _ = Built;
            return field;
        }
        private set;
    }

    /// <summary>A quick estimate of the bounds, which is never too small.</summary>
    internal Rect Reach
    {
        get
        {
            _ = Built;
            return reach;
        }
    }

    /// <summary>Reads the path text of an SVG picture, whose y grows downwards from the top of a picture of this height.</summary>
    public static VectorPath FromSvg(string data, float height)
    {
        using var parsed = SKPath.ParseSvgPathData(data) ?? throw new FormatException($"'{data}' is no SVG path.");
        var path = new VectorPath();
        var upright = SKMatrix.CreateScaleTranslation(1, -1, 0, height);
        path.builder.AddPath(parsed, in upright, SKPathAddMode.Append);
        return path;
    }

    public VectorPath Close()
    {
        builder.Close();
        return Forget();
    }

    public VectorPath AddRect(Rect rect)
    {
        builder.AddRect(Painter.ToSkia(rect), SKPathDirection.Clockwise);
        return Forget();
    }

    public VectorPath AddRounded(Rect rect, Corners corners)
    {
        using var rounded = new SKRoundRect();
        Painter.SetRounded(rounded, rect, corners);
        builder.AddRoundRect(rounded, SKPathDirection.Clockwise);
        return Forget();
    }

    public VectorPath AddOval(Rect rect)
    {
        builder.AddOval(Painter.ToSkia(rect), SKPathDirection.Clockwise);
        return Forget();
    }

    public VectorPath AddPolygon(ReadOnlySpan<Vector2> points)
    {
        builder.AddPoly(System.Runtime.InteropServices.MemoryMarshal.Cast<Vector2, SKPoint>(points), true);
        return Forget();
    }

    /// <summary>A slice of an oval, in degrees counter-clockwise from the right.</summary>
    public VectorPath AddPie(Rect oval, float start, float sweep)
    {
        if (MathF.Abs(sweep) >= 360)
            return AddOval(oval);
        builder.MoveTo(oval.Center.X, oval.Center.Y);
        builder.ArcTo(Painter.ToSkia(oval), start, sweep, false);
        builder.Close();
        return Forget();
    }

    public VectorPath Clear()
    {
        var fillType = builder.FillType;
        builder.Reset();
        builder.FillType = fillType;
        return Forget();
    }

    public void Dispose()
    {
        Forget();
        builder.Dispose();
    }

    private VectorPath Forget()
    {
        built?.Dispose();
        built = null;
        return this;
    }

    private static Rect ToRect(SKRect rect) => new(rect.Left, rect.Top, rect.Width, rect.Height);
}
