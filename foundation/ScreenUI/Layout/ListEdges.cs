using Nightlore.Engine;

namespace Brindle;

/// <summary>Shades the upper and lower edge of a list that can be scrolled further, so that no row ends in a hard cut.</summary>
public sealed class ListEdges : Graphic
{
    [Authored] private ScrollViewBase list = null!;

    /// <summary>Height of the shade.</summary>
    [Authored] private float depth = 72;

    private Gradient? above;
    private Gradient? below;

    protected override void Draw(Painter painter)
    {
        var (content, view, own) = (list.ContentBounds, list.ViewBounds, Rect.Rect);
        var opacity = painter.Opacity;
        Shade(above ??= Gradient.Vertical(Color, Color.WithAlpha(0)), content.YMax - view.YMax, own.YMax - depth);
        Shade(below ??= Gradient.Vertical(Color.WithAlpha(0), Color), view.YMin - content.YMin, own.YMin);
        painter.Opacity = opacity;

        // Fades in as the first row leaves the view.
        void Shade(Gradient shade, float hidden, float from)
        {
            painter.Opacity = opacity * Math.Clamp(hidden / depth, 0, 1);
            if (painter.Opacity > 0)
                painter.FillRect(new(own.X, from, own.Width, depth), shade);
        }
    }
}
