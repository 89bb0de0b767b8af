using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Where a character is drawn and in which colours. Effects write to it; the text stays laid out.</summary>
public struct TextQuad
{
    public Vector2 BottomLeft;
    public Vector2 TopLeft;
    public Vector2 TopRight;
    public Vector2 BottomRight;
    public Color BottomLeftColor;
    public Color TopLeftColor;
    public Color TopRightColor;
    public Color BottomRightColor;

    /// <summary>Multiplies the opacity of the colours, and is kept when the text gets another colour.</summary>
    public float Alpha;

    internal TextQuad(Rect box)
    {
        BottomLeft = box.Min;
        TopLeft = new(box.XMin, box.YMax);
        TopRight = box.Max;
        BottomRight = new(box.XMax, box.YMin);
        Alpha = 1;
    }

    public readonly Vector2 Center => (BottomLeft + TopRight) / 2;

    public void Move(Vector2 by)
    {
        BottomLeft += by;
        TopLeft += by;
        TopRight += by;
        BottomRight += by;
    }

    /// <summary>Turns the corners by a quarter, clockwise around a point, and moves that point to another place.</summary>
    public void Turn(Vector2 around, Vector2 to)
    {
        BottomLeft = Turned(BottomLeft);
        TopLeft = Turned(TopLeft);
        TopRight = Turned(TopRight);
        BottomRight = Turned(BottomRight);

        Vector2 Turned(Vector2 corner) => to + new Vector2(corner.Y - around.Y, around.X - corner.X);
    }

    public void SetColor(Color color) => BottomLeftColor = TopLeftColor = TopRightColor = BottomRightColor = color;

    public void TakeCorners(in TextQuad other)
    {
        BottomLeft = other.BottomLeft;
        TopLeft = other.TopLeft;
        TopRight = other.TopRight;
        BottomRight = other.BottomRight;
    }

    /// <summary>The point at these fractions of the width and height from the lower left corner; it may be outside.</summary>
    internal readonly Vector2 PointAt(Vector2 place) =>
        Vector2.Lerp(Vector2.Lerp(BottomLeft, BottomRight, place.X), Vector2.Lerp(TopLeft, TopRight, place.X), place.Y);

    internal readonly Color ColorAt(Vector2 place)
    {
        var color = BottomLeftColor == TopRightColor && TopLeftColor == BottomRightColor && BottomLeftColor == TopLeftColor
            ? BottomLeftColor
            : Color.Lerp(Color.Lerp(BottomLeftColor, BottomRightColor, place.X), Color.Lerp(TopLeftColor, TopRightColor, place.X), place.Y);
        return color with { A = color.A * Alpha };
    }
}
