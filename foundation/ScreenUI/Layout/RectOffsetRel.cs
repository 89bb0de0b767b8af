using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Space inside the sides of a rect; left and right follow the reference's width, top and bottom its height.</summary>
public readonly record struct RectOffsetRel(FloatRel Left, FloatRel Right, FloatRel Top, FloatRel Bottom)
{
    /// <summary>One length for all sides, two for the sides and for top and bottom, or left, top, right, bottom as everywhere in templates.</summary>
    public static RectOffsetRel Parse(string text)
    {
        var n = Array.ConvertAll(text.Split(' ', StringSplitOptions.RemoveEmptyEntries), FloatRel.Parse);
        return n.Length switch
        {
            1 => new(n[0], n[0], n[0], n[0]),
            2 => new(n[0], n[0], n[1], n[1]),
            4 => new(n[0], n[2], n[1], n[3]),
            _ => throw new FormatException($"'{text}' needs one, two or four lengths"),
        };
    }

    public float Horizontal(float width) => Left.Calculate(width) + Right.Calculate(width);

    public float Vertical(float height) => Top.Calculate(height) + Bottom.Calculate(height);

    public float Axis(int axis, float size) => axis == 0 ? Horizontal(size) : Vertical(size);

    public float Edge(Edge edge, float size) => edge switch
    {
        Nightlore.Engine.Edge.Right => Right.Calculate(size),
        Nightlore.Engine.Edge.Top => Top.Calculate(size),
        Nightlore.Engine.Edge.Bottom => Bottom.Calculate(size),
        _ => Left.Calculate(size),
    };

    /// <summary>The end is right or top.</summary>
    public float Edge(bool horizontal, bool end, float size) =>
        (horizontal ? end ? Right : Left : end ? Top : Bottom).Calculate(size);

    /// <summary>Left, right, top, bottom.</summary>
    public Vector4 Calculate(Vector2 size) => new(Left.Calculate(size.X), Right.Calculate(size.X), Top.Calculate(size.Y), Bottom.Calculate(size.Y));
}
