using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>For the picture of a place behind a whole screen: in a wide window the place continues on both sides, and its middle stays where it was.</summary>
public sealed class WideImage : WiderPicture
{
    private const float UprightHeight = 2340;

    /// <summary>Width of all wide pictures, in units of the screen.</summary>
    private const float PictureWidth = 3460;

    /// <summary>How much the picture is enlarged in a window that is wider than the picture.</summary>
    public static float Growth(Host host) => GrowthFor(host.Part<GameScreen>().Filled);

    /// <summary>A window that is wider than the screen shows the place on both sides, whether it is taken or not: the screen shows its part of that.</summary>
    [Authored] private bool inFrame;

    /// <summary>For a box: the place fills the whole window, unless the box stands in one of two columns.</summary>
    [Authored] private bool inBox;

    /// <summary>Never enlarges the picture, since something else is painted beyond its edges.</summary>
    [Authored] private bool keepsSize;

    protected override bool IsWide => inFrame || inBox ? Host.Part<GameScreen>().Room > 0 && !(inBox && IsInColumn) : base.IsWide;

    private bool IsInColumn => GetComponentInParent<IVisualPopupFactoryState>() is { Aside: not 0 };

    protected override string? FindWider() => WidePlace.Find(Host.Part<AssetLibrary>(), Image.Sprite?.Name);

    protected override Vector2 SizeOfWider(Vector2 own, float proportion)
    {
        if (inFrame)
            return new(own.Y * proportion, own.Y);
        if (inBox)
        {
            var grown = own.Y * GrowthFor(Host.Part<GameScreen>().Room);
            return new(grown * proportion, grown);
        }
        var height = keepsSize ? UprightHeight : UprightHeight * Growth(Host);
        return new(height * proportion, MathF.Max(height, own.Y));
    }

    /// <param name="beside">Width to fill on each side of the screen.</param>
    private static float GrowthFor(float beside) => MathF.Max(1, (GameScreen.Width + 2 * beside) / PictureWidth);
}
