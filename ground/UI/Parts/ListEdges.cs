using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A shade at the upper or lower edge of a list, behind which there is more of it: no row ends in a hard cut.</summary>
public sealed class ListEdges : Graphic
{
    [Authored] private ScrollViewBase list = null!;

    /// <summary>How far it reaches into the list.</summary>
    [Authored] private float depth = 88;

    private Gradient? above;
    private Gradient? below;

    protected override void Draw(Painter painter)
    {
        var (content, view, own) = (list.ContentBounds, list.ViewBounds, Rect.Rect);
        var opacity = painter.Opacity;
        Shade(above ??= Gradient.Vertical(Color, Color.WithAlpha(0)), content.YMax - view.YMax, own.YMax - depth);
        Shade(below ??= Gradient.Vertical(Color.WithAlpha(0), Color), view.YMin - content.YMin, own.YMin);
        painter.Opacity = opacity;

        // It comes with the first row that leaves the view.
        void Shade(Gradient shade, float hidden, float from)
        {
            painter.Opacity = opacity * Math.Clamp(hidden / depth, 0, 1);
            if (painter.Opacity > 0)
                painter.FillRect(new(own.X, from, own.Width, depth), shade);
        }
    }
}
