using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The portrait shapes that the game supports: from 9:16 to 6:13.</summary>
public static class CameraUtility
{
    private const float kLogBase = 2;

    public static readonly (int Width, int Height) WidthMaxResolution = ((int)GameScreen.Width, (int)GameScreen.MinHeight);
    public static readonly (int Width, int Height) HeightMaxResolution = ((int)GameScreen.Width, (int)GameScreen.MaxHeight);
    public static readonly (int Width, int Height) ReferenceResolution = HeightMaxResolution;

    public static Vector2 WorldReferenceResolution => new(ReferenceResolution.Width / 100f, ReferenceResolution.Height / 100f);

    public static (int Width, int Height) FullScreenSize => GetScreenSize(0);

    /// <summary>The size of a stage's texture.</summary>
    public static (int Width, int Height) RenderTextureClampedReferenceScreenSize
    {
        get
        {
            var (width, height) = FullScreenSize;
            return GetClampedReferenceSize(GetClosestClampedReferenceSize(width, height));
        }
    }

    internal static float Widest => (float)WidthMaxResolution.Width / WidthMaxResolution.Height;

    internal static float Tallest => (float)HeightMaxResolution.Height / HeightMaxResolution.Width;

    /// <summary>The game has one window, so every display is the screen.</summary>
    public static (int Width, int Height) GetScreenSize(int displayIndex)
    {
        var size = Host.Current.Part<GameScreen>().Size;
        return ((int)size.X, (int)size.Y);
    }

    public static (int Width, int Height) GetClosestClampedReferenceSize(float width, float height) =>
        width / height > Widest ? WidthMaxResolution : HeightMaxResolution;

    public static (int Width, int Height) GetClampedReferenceSize((int Width, int Height) size)
    {
        var (width, height) = ((float)size.Width, (float)size.Height);
        if (width / height > Widest)
            return ((int)MathF.Ceiling(Widest * height), size.Height);
        return height / width > Tallest ? (size.Width, (int)MathF.Ceiling(Tallest * width)) : size;
    }

    public static float GetClampedReferenceAspect((int Width, int Height) size)
    {
        var (width, height) = GetClampedReferenceSize(size);
        return (float)width / height;
    }

    /// <param name="matchWidthOrHeight">0 follows the width, 1 the height; values between them mix the two on a logarithmic scale.</param>
    public static float GetClampedScaleFactor(
        ScreenMatch mode, float matchWidthOrHeight, (int Width, int Height) screen, (int Width, int Height) reference)
    {
        var (across, up) = ((float)screen.Width / reference.Width, (float)screen.Height / reference.Height);
        switch (mode)
        {
            case ScreenMatch.Shrink: return Math.Max(across, up);
            case ScreenMatch.Expand: return Math.Min(across, up);
            case ScreenMatch.MatchWidthOrHeight:
                var width = Math.Min(screen.Width, Widest * screen.Height);
                var height = Math.Min(screen.Height, Tallest * screen.Width);
                var fromWidth = MathF.Log(width / reference.Width, kLogBase);
                var fromHeight = MathF.Log(height / reference.Height, kLogBase);
                return MathF.Pow(kLogBase, float.Lerp(fromWidth, fromHeight, Math.Clamp(matchWidthOrHeight, 0, 1)));
            default: return 0;
        }
    }
}
