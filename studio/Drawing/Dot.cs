namespace Nightlore.Studio;

/// <summary>A point of an outline. Outlines run smoothly through their points, except through sharp ones: (x, y, 1).</summary>
public readonly record struct Dot(double X, double Y, bool Sharp = false)
{
    public static implicit operator Dot((double X, double Y) p) => new(p.X, p.Y);

    public static implicit operator Dot((double X, double Y, int Sharp) p) => new(p.X, p.Y, p.Sharp != 0);

    public Dot At(double x, double y) => new(x, y, Sharp);
}
