using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Where the upright screen is in a window of any shape. Pixels count from the window's upper left corner.</summary>
public readonly record struct Viewport(int Left, int Top, int Width, int Height)
{
    public float PixelsPerUnit => Width / GameScreen.Width;

    /// <summary>The largest upright screen that fits; its height depends on the window's shape, within the limits of <see cref="GameScreen"/>.</summary>
    public static Viewport Fit(int windowWidth, int windowHeight)
    {
        windowWidth = Math.Max(1, windowWidth);
        windowHeight = Math.Max(1, windowHeight);
        var unitsUp = Math.Clamp(windowHeight * GameScreen.Width / windowWidth, GameScreen.MinHeight, GameScreen.MaxHeight);
        var scale = MathF.Min(windowWidth / GameScreen.Width, windowHeight / unitsUp);
        var width = Math.Clamp((int)MathF.Round(GameScreen.Width * scale), 1, windowWidth);
        // Leaves the same number of pixels on both sides.
        width += (windowWidth - width) & 1;
        var height = Math.Clamp((int)MathF.Round(unitsUp * scale), 1, windowHeight);
        return new((windowWidth - width) / 2, (windowHeight - height) / 2, width, height);
    }

    /// <summary>Returns this place widened by what is shown on both sides of the screen.</summary>
    public Viewport With(float unitsBeside)
    {
        var beside = (int)MathF.Round(unitsBeside * PixelsPerUnit);
        return this with { Left = Left - beside, Width = Width + 2 * beside };
    }

    /// <summary>From pixels of the window to units of the screen, beyond its edges too.</summary>
    public Vector2 ToScreen(Vector2 pixel) => new((pixel.X - Left) / PixelsPerUnit, (Top + Height - pixel.Y) / PixelsPerUnit);

    public Vector2 ToWindow(Vector2 point) => new(Left + point.X * PixelsPerUnit, Top + Height - point.Y * PixelsPerUnit);
}
