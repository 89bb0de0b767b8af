namespace Nightlore.Engine;

/// <summary>Nine places within a rect, row by row from the top left.</summary>
public enum Align
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

[Flags]
public enum Axes
{
    None = 0,
    Width = 1,
    Height = 2,
    Both = 3,
}

/// <summary>Space inside the edges of a rect.</summary>
public readonly record struct Insets(float Left, float Top, float Right, float Bottom)
{
    public float Horizontal => Left + Right;
    public float Vertical => Top + Bottom;

    /// <summary>One number for all sides, two for the sides and for top and bottom, or left, top, right, bottom.</summary>
    public static Insets Parse(string text)
    {
        var n = Array.ConvertAll(text.Split(' ', StringSplitOptions.RemoveEmptyEntries),
            x => float.Parse(x, System.Globalization.CultureInfo.InvariantCulture));
        return n.Length switch
        {
            1 => new(n[0], n[0], n[0], n[0]),
            2 => new(n[0], n[1], n[0], n[1]),
            4 => new(n[0], n[1], n[2], n[3]),
            _ => throw new FormatException($"'{text}' needs one, two or four numbers"),
        };
    }

    public float Start(int axis) => axis == 0 ? Left : Top;
    public float Sum(int axis) => axis == 0 ? Horizontal : Vertical;
}

public static class AlignExtensions
{
    /// <summary>0 is the start of the axis (left, top), 1 its end.</summary>
    public static float On(this Align align, int axis) => (axis == 0 ? (int)align % 3 : (int)align / 3) * 0.5f;
}
