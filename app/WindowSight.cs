using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>All that decides what a wide window shows beside the screen.</summary>
/// <param name="Place">The background that continues there.</param>
internal sealed record WindowSight(string Place)
{
    /// <summary>Distances from the middle of the window to the middles of the first and the last column. The first one shows the place.</summary>
    public (float First, float Last) Columns { get; init; }

    /// <summary>Height of the navigation bar; 0 if it is hidden.</summary>
    public float Bar { get; init; }

    /// <summary>The style of the background of a screen that shows no place itself.</summary>
    public string? Ground { get; init; }

    /// <summary>The area of the place in the screen. Empty if it fills the screen, or if there is none.</summary>
    public Rect Frame { get; init; }
    public Rect Picture { get; init; }
    public Color Light { get; init; }
    public IReadOnlyList<(string Style, Rect Area)> Shades { get; init; } = [];

    public bool IsLike(WindowSight other) =>
        (Place, Columns, Frame, Picture, Light, Bar, Ground) == (other.Place, other.Columns, other.Frame, other.Picture, other.Light, other.Bar, other.Ground)
            && Shades.SequenceEqual(other.Shades);
}
