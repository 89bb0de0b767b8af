using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Lines and curves to fill, line or clip with. Build it once and keep it; drawing it again is cheap.</summary>
public sealed class VectorPath : IDisposable
{
    private static ulong lastShapeId;

    private readonly SKPathBuilder builder = new();
    private SKPath? built;
    private Rect controlBounds;

    /// <summary>Whether there is a hole where parts overlap an even number of times.</summary>
    public bool EvenOdd
    {
        get => builder.FillType == SKPathFillType.EvenOdd;
        set
        {
            builder.FillType = value ? SKPathFillType.EvenOdd : SKPathFillType.Winding;
            Invalidate();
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
                ShapeId = Interlocked.Increment(ref lastShapeId);
                controlBounds = ToRect(built.Bounds);
            }
            return built;
        }
    }

    /// <summary>A number that changes whenever the shape changes.</summary>
    internal ulong ShapeId
    {
        get
        {
            _ = Built;
            return field;
        }
        private set;
    }

    /// <summary>A quick estimate of the bounds, which is never too small.</summary>
    internal Rect ControlBounds
    {
        get
        {
            _ = Built;
            return controlBounds;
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
        return Invalidate();
    }

    public VectorPath AddRect(Rect rect)
    {
        builder.AddRect(Painter.ToSkia(rect), SKPathDirection.Clockwise);
        return Invalidate();
    }

    public VectorPath AddRounded(Rect rect, Corners corners)
    {
        using var rounded = new SKRoundRect();
        Painter.SetRounded(rounded, rect, corners);
        builder.AddRoundRect(rounded, SKPathDirection.Clockwise);
        return Invalidate();
    }

    public VectorPath AddOval(Rect rect)
    {
        builder.AddOval(Painter.ToSkia(rect), SKPathDirection.Clockwise);
        return Invalidate();
    }

    public VectorPath AddPolygon(ReadOnlySpan<Vector2> points)
    {
        builder.AddPoly(System.Runtime.InteropServices.MemoryMarshal.Cast<Vector2, SKPoint>(points), true);
        return Invalidate();
    }

    /// <summary>A slice of an oval, in degrees counter-clockwise from the right.</summary>
    public VectorPath AddPie(Rect oval, float start, float sweep)
    {
        if (MathF.Abs(sweep) >= 360)
            return AddOval(oval);
        builder.MoveTo(oval.Center.X, oval.Center.Y);
        builder.ArcTo(Painter.ToSkia(oval), start, sweep, false);
        builder.Close();
        return Invalidate();
    }

    public VectorPath Clear()
    {
        var fillType = builder.FillType;
        builder.Reset();
        builder.FillType = fillType;
        return Invalidate();
    }

    public void Dispose()
    {
        Invalidate();
        builder.Dispose();
    }

    private VectorPath Invalidate()
    {
        built?.Dispose();
        built = null;
        return this;
    }

    private static Rect ToRect(SKRect rect) => new(rect.Left, rect.Top, rect.Width, rect.Height);
}
