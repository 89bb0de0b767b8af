namespace Nightlore.Studio;

/// <summary>An expression, as ten numbers.</summary>
/// <param name="Lid">How far the upper lid is open; 0 closes the eye.</param>
/// <param name="Lower">How far the lower lid rises.</param>
/// <param name="Slant">Lids that fall inwards (anger) or outwards (grief).</param>
/// <param name="BrowIn">Inner end of the brow, downwards.</param>
/// <param name="BrowOut">Outer end of the brow, downwards.</param>
/// <param name="Squeeze">How near the brows come to each other.</param>
/// <param name="Corner">Lift of the corners of the mouth.</param>
public sealed record Look(
    string Name, double Lid, double Lower, double Slant, double BrowIn, double BrowOut, double Squeeze,
    string Mouth, double Corner, double Blush, double Iris)
{
    public bool EyesSmile { get; init; }
    public double Gaze { get; init; }

    public static readonly Look Neutral = new("Neutral", 1, 0, 0, 0, 0, 0, "closed", 6, .3, 1);

    public static readonly Look[] All =
    [
        Neutral,
        new("Smile", .80, 7, 0, -6, -3, 0, "smile", 11, .65, 1),
        new("Laugh", 0, 0, 0, -9, -4, 0, "open", 11, .75, 1) { EyesSmile = true },
        new("Smug", .62, 5, 2, 2, -8, 0, "smile", 9, .3, .98) { Gaze = 5 },
        new("Shy", .74, 2, -4, -12, 4, 2, "small", 3, 1.1, 1) { Gaze = -9 },
        new("Angry", .78, 2, 7, 13, -7, 7, "closed", -6, .1, .93),
        new("Worried", .95, 0, -5, -14, 6, 5, "small", -4, .2, .95),
        new("Sad", .72, 0, -6, -16, 8, 4, "closed", -9, .2, 1.02),
        new("Surprised", 1.22, -3, 0, -15, -12, 0, "round", 0, .35, .86),
        new("Closed", 0, 0, 0, 3, 2, 0, "closed", 4, .4, 1),
    ];

    public static Look Of(string name) => All.FirstOrDefault(x => x.Name == name)
        ?? throw new ArgumentException($"No look is called \"{name}\". There is: {string.Join(", ", All.Select(x => x.Name))}.");

    /// <summary>The eyes while they close or open. It is never shown as an expression by itself.</summary>
    public static readonly Look Half = Neutral with { Name = "Half", Lid = .4, Lower = 3 };

    /// <summary>The mouths of a speaking face: their shapes, and the lift of their corners.</summary>
    public static readonly (string Name, string Mouth, double Corner)[] SpeakingMouths = [("Say small", "small", 3), ("Say open", "open", 3),
        ("Say round", "round", 3), ("Say glad", "open", 11)];
}
