/*
 * Paints the icon into an off-screen picture, from back to front: plate, glow, border and lantern,
 * then reads it back as a texture.
 */
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>The game's icon on the desktop: a lantern in the theme's colours.</summary>
internal static class WindowIcon
{
    private const float Size = 256;

    public static Texture Draw(Theme theme)
    {
        var lamp = theme.ColorOf("lamp500");
        using var lantern = VectorPath.FromSvg(theme.Icon("lantern"), 48);
        using var picture = new RenderTexture(Size, Size, pixelsPerUnit: 1);
        var painter = picture.Begin();
        var plate = new Rect(8, 8, Size - 16, Size - 16);
        painter.FillRounded(plate, 56, Gradient.Vertical(theme.ColorOf("night700"), theme.ColorOf("night950")));
        painter.FillOval(plate, Gradient.Radial(new(0.5f, 0.45f), 0.5f, lamp.WithAlpha(0.55f), lamp.WithAlpha(0)));
        painter.DrawBorder(plate, 56, 5, theme.ColorOf("night500"));
        // The 48 units of the lantern become 192 pixels at scale 4. Its corner goes to 128 - 96 =
        // 32, which leaves 32 pixels on each side.
        painter.Translate(new(Size / 2 - 24 * 4));
        painter.Scale(new(4));
        painter.StrokePath(lantern, 3, theme.ColorOf("lamp300"));
        picture.End();
        return picture.ReadBack();
    }
}
