using System.Globalization;
using System.Numerics;

namespace Brindle;

public enum RelType
{
    Point = 0,

    /// <summary>A part of the reference's width or height.</summary>
    Proportion = 1,
}

/// <summary>A length in points, or as a part of another rect. Templates write "24" or "50%".</summary>
public readonly record struct FloatRel(float Value, RelType Rel = RelType.Point)
{
    public static implicit operator FloatRel(float points) => new(points);

    public static FloatRel Parse(string text)
    {
        var isPart = text.EndsWith('%');
        if (!float.TryParse(isPart ? text.AsSpan(0, text.Length - 1) : text, CultureInfo.InvariantCulture, out var number))
            throw new FormatException($"'{text}' is no length; write 24 or 50%");
        return isPart ? new(number / 100, RelType.Proportion) : new(number);
    }

    public float Calculate(float parent) => Rel == RelType.Point ? Value : Value * parent;
}

public readonly record struct Vector2Rel(Vector2 Value, RelType Mx = RelType.Point, RelType My = RelType.Point)
{
    public static implicit operator Vector2Rel(Vector2 points) => new(points);

    /// <summary>One length for both axes, or width and height.</summary>
    public static Vector2Rel Parse(string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length is not (1 or 2))
            throw new FormatException($"'{text}' needs one or two lengths");
        var (x, y) = (FloatRel.Parse(parts[0]), FloatRel.Parse(parts[^1]));
        return new(new(x.Value, y.Value), x.Rel, y.Rel);
    }

    public float Calculate(int axis, float parent) => axis switch
    {
        0 => new FloatRel(Value.X, Mx).Calculate(parent),
        1 => new FloatRel(Value.Y, My).Calculate(parent),
        _ => throw new IndexOutOfRangeException("Invalid Vector2 index!"),
    };

    public Vector2 Calculate(Vector2 parentSize) => new(Calculate(0, parentSize.X), Calculate(1, parentSize.Y));

    public RelType GetMeasurement(int axis) => axis == 0 ? Mx : My;
}
