namespace Nightlore.Studio;

/// <summary>The expression of a face at rest. It influences every other expression, and its name also decides how the character moves.</summary>
public sealed record Manner(double Lid = 0, double Lower = 0, double BrowIn = 0, double BrowOut = 0, double Corner = 0, double Blush = 0, double Gaze = 0)
{
    /// <summary>How much higher one brow is than the other.</summary>
    public double RaisedBrow { get; init; }

    private static readonly Dictionary<string, Manner> all = new()
    {
        ["calm"] = new(),
        ["warm"] = new(Lid: -.05, Lower: 3, BrowIn: -3, BrowOut: 2, Corner: 4, Blush: .15),
        ["bright"] = new(Lid: .09, BrowIn: -5, BrowOut: -4, Corner: 3),
        ["merry"] = new(Lid: -.07, Lower: 5, BrowIn: -4, BrowOut: -2, Corner: 6, Blush: .3),
        ["dreamy"] = new(Lid: -.2, BrowIn: -6, BrowOut: 2, Corner: -1, Gaze: 5),
        ["shy"] = new(Lid: -.04, BrowIn: -9, BrowOut: 5, Corner: -3, Blush: .45, Gaze: -6),
        ["sly"] = new(Lid: -.14, Lower: 4, BrowIn: 2, BrowOut: -3, Corner: 4) { RaisedBrow = 8 },
        ["proud"] = new(Lid: -.17, Lower: 1, BrowIn: 2, BrowOut: -8, Corner: -2) { RaisedBrow = 3 },
        ["stern"] = new(Lid: -.08, Lower: 1, BrowIn: 8, BrowOut: -2, Corner: -7, Blush: -.15),
        ["weary"] = new(Lid: -.24, Lower: -1, BrowIn: -7, BrowOut: 5, Corner: -7, Blush: -.1),
    };

    public static IEnumerable<string> Names => all.Keys;

    public static Manner Of(string name) => all.TryGetValue(name, out var manner)
        ? manner : throw new ArgumentException($"Nobody's manner is \"{name}\". There are {string.Join(", ", all.Keys)}.");

    /// <summary>Applies the manner to a look. Expressions other than the neutral one get half of it, and a closed eye keeps its lid.</summary>
    public Look On(Look look)
    {
        var part = look == Look.Neutral ? 1 : .5;
        return look with
        {
            Lid = look.Lid == 0 ? 0 : look.Lid + part * Lid,
            Lower = look.Lower + part * Lower,
            BrowIn = look.BrowIn + part * BrowIn,
            BrowOut = look.BrowOut + part * BrowOut,
            Corner = look.Corner + part * Corner,
            Blush = Math.Max(0, look.Blush + part * Blush),
            Gaze = look.Gaze + (look == Look.Neutral ? Gaze : 0),
        };
    }
}
