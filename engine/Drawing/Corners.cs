namespace Nightlore.Engine;

/// <summary>The four radii of a rounded rectangle; one number rounds all alike.</summary>
public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public Corners(float all) : this(all, all, all, all) { }

    public static Corners Top(float radius) => new(radius, radius, 0, 0);
    public static Corners Bottom(float radius) => new(0, 0, radius, radius);

    public bool IsEven => TopLeft == TopRight && TopRight == BottomRight && BottomRight == BottomLeft;

    /// <summary>Returns the corners of a shape whose edges are this much further out, or further in when negative.</summary>
    public Corners Grow(float by) => new(Grow(TopLeft, by), Grow(TopRight, by), Grow(BottomRight, by), Grow(BottomLeft, by));

    public static implicit operator Corners(float all) => new(all);

    private static float Grow(float radius, float by) => radius <= 0 ? 0 : MathF.Max(0, radius + by);
}
