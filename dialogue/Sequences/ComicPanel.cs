using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A graphic with a shape of its own, made anew when its size changes.</summary>
public abstract class ShapedGraphic : Graphic
{
    private VectorPath? shape;
    private Rect shaped;

    protected VectorPath Shape
    {
        get
        {
            var rect = Rect.Rect;
            if (shape is not null && shaped == rect)
                return shape;
            shape?.Dispose();
            (shape, shaped) = (MakeShape(rect), rect);
            return shape;
        }
    }

    protected abstract VectorPath MakeShape(Rect rect);

    protected override void OnDestroyed() => shape?.Dispose();
}

/// <summary>A framed picture of a comic. Its corners needn't be square, and what it shows can move inside the frame.</summary>
public sealed class ComicPanel : ShapedGraphic
{
    /// <summary>Pictures come from a little nearer.</summary>
    private const float FirstZoom = 1.1f;

    [Authored] private Sprite? picture;

    /// <summary>Something that moves over the picture, inside the frame.</summary>
    [Authored] private Sprite? front;

    /// <summary>How wide that is; its height follows.</summary>
    [Authored] private float frontWidth = 300;

    /// <summary>Each as a part of width and height, from the lower left one clockwise.</summary>
    [Authored] private List<Vector2> corners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    [Authored] private Color line = Color.White;
    [Authored] private float lineWidth = 4;

    /// <summary>1 just fills the frame.</summary>
    [field: Authored] public float Zoom { get; set; } = 1;

    /// <summary>What of the picture is in the middle: 0 its left or lower edge, 1 the others.</summary>
    [field: Authored] public float LookX { get; set; } = 0.5f;
    [field: Authored] public float LookY { get; set; } = 0.5f;

    /// <summary>Where the middle of the front is, as a part of the panel.</summary>
    [field: Authored] public float FrontX { get; set; } = 0.5f;
    [field: Authored] public float FrontY { get; set; } = 0.5f;
    [field: Authored] public float FrontTurn { get; set; }

    protected override Rect Bounds => Rect.Rect.Grow(lineWidth);

    protected override void Draw(Painter painter)
    {
        var rect = Rect.Rect;
        painter.Save();
        painter.ClipPath(Shape);
        if (picture is { } shown)
            painter.DrawSprite(shown, Cover(rect, shown.Size), Color);
        if (front is { } moving)
        {
            painter.Save();
            painter.Translate(rect.Min + rect.Size * new Vector2(FrontX, FrontY));
            painter.Rotate(FrontTurn);
            var height = frontWidth * moving.Size.Y / moving.Size.X;
            painter.DrawSprite(moving, new(-frontWidth / 2, -height / 2, frontWidth, height), Color);
            painter.Restore();
        }
        painter.Restore();
        if (lineWidth > 0)
            painter.StrokePath(Shape, lineWidth, line * Color);
    }

    /// <summary>The picture alone, as it will be when its turn comes.</summary>
    internal void Sketch(Painter painter, Color color)
    {
        if (picture is not { } shown)
            return;
        painter.ClipPath(Shape);
        painter.DrawSprite(shown, Cover(Rect.Rect, shown.Size, FirstZoom), color);
    }

    private Rect Cover(Rect rect, Vector2 size, float leastZoom = 1)
    {
        var shown = size * Math.Max(rect.Width / size.X, rect.Height / size.Y) * Math.Max(Zoom, leastZoom);
        var corner = rect.Min + (rect.Size - shown) * new Vector2(LookX, LookY);
        return new(corner.X, corner.Y, shown.X, shown.Y);
    }

    /// <summary>In the own space.</summary>
    internal Vector2[] OwnCorners => [.. corners.Select(x => Rect.Rect.Min + Rect.Rect.Size * x)];

    protected override VectorPath MakeShape(Rect rect) => new VectorPath().AddPolygon(OwnCorners).Close();
}

/// <summary>The shape of a spoken line: a round box with a tail that leads to who speaks.</summary>
public sealed class SpeechBalloon : ShapedGraphic
{
    [Authored] private float radius = 48;

    /// <summary>Where the tail ends, from the middle of the edge where it begins: the upper one when it leads up. None when it is zero.</summary>
    [Authored] private Vector2 tail = new(0, -56);
    [Authored] private float tailWidth = 44;

    protected override Rect Bounds => Rect.Rect.Grow(Math.Max(Math.Abs(tail.X), Math.Abs(tail.Y)));

    protected override void Draw(Painter painter)
    {
        painter.FillPath(Shape, Color);
    }

    protected override VectorPath MakeShape(Rect rect)
    {
        var shape = new VectorPath().AddRounded(rect, Math.Min(radius, Math.Min(rect.Width, rect.Height) / 2));
        if (tail == Vector2.Zero)
            return shape;
        var edge = tail.Y > 0 ? rect.YMax : rect.Y;
        var foot = new Vector2(rect.Center.X + Math.Clamp(tail.X * 0.4f, -rect.Width / 2 + radius, rect.Width / 2 - radius), edge - 6 * Math.Sign(tail.Y));
        // Both ways round like the box, or the two would leave a gap where they meet.
        var half = new Vector2(-Math.Sign(tail.Y) * tailWidth / 2, 0);
        return shape.AddPolygon([foot + half, foot - half, new(rect.Center.X + tail.X, edge + tail.Y)]);
    }
}
