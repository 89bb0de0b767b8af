namespace Nightlore.Studio;

/// <summary>
/// A place for battles. Its ground begins high up, at 860, because two teams stand on it, and is dark and plain below them.
/// </summary>
/// <param name="Back">Draws everything behind the fighters.</param>
/// <param name="Front">Draws the things at the sides, in front of the fighters.</param>
public sealed record Battlefield(int Seed, string Air, string Glow, Action<Nightscape> Back, Action<Nightscape> Front)
{
    public const int Ground = 860;

    /// <summary>The height of the picture of the front.</summary>
    public const int FrontHeight = 1300;

    public void Draw(Ink ink, bool withFront = true)
    {
        var n = new Nightscape(ink, Seed, Air);
        Back(n);
        n.Light(540, 1000, 640, 220, Shade.Of(Glow), .26);
        n.Light(540, 1640, 600, 400, Shade.Of("#e0984c"), .2);
        if (withFront) Front(n);
        n.Vignette(.62);
    }

    /// <summary>The edges of the picture for wide windows, measured from the left edge of the upright picture.</summary>
    public const int WideLeft = -1700;
    public const int WideRight = 2780;

    /// <summary>The scale of the picture for wide windows, in which the fighters aren't shown any larger.</summary>
    public const float WideScale = .7f;

    public void DrawFront(Ink ink) => Front(new Nightscape(ink, Seed + 1, Air));
}
