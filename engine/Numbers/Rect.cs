/*
 * Describes a rectangle by one corner and its size and works out the rest on demand. Sizes aren't
 * checked, so reversed corners in FromMinMax give a negative width or height.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>An upright rectangle whose y grows upwards: X and Y are its lower left corner.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public float XMin => X;
    public float YMin => Y;
    public float XMax => X + Width;
    public float YMax => Y + Height;
    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(X + Width, Y + Height);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    public static Rect FromMinMax(Vector2 min, Vector2 max) => new(min.X, min.Y, max.X - min.X, max.Y - min.Y);

    /// <summary>
    /// The left and lower edges belong to the rectangle, the right and upper ones don't, so a point
    /// on the edge between two neighbours is in only one of them.
    /// </summary>
    public bool Contains(Vector2 point) => point.X >= X && point.X < XMax && point.Y >= Y && point.Y < YMax;

    /// <summary>
    /// Rectangles that only touch at an edge don't overlap.
    /// </summary>
    public bool Overlaps(Rect other) => other.X < XMax && other.XMax > X && other.Y < YMax && other.YMax > Y;

    public Rect Union(Rect other) => FromMinMax(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>
    /// A negative amount shrinks it on each side: a width of 10 grown by -2 becomes 6.
    /// </summary>
    public Rect Grow(float by) => new(X - by, Y - by, Width + 2 * by, Height + 2 * by);
}
