using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Shades the upper and lower edge of a list that can be scrolled further, so that rows aren't cut off sharply. Takes the colour of the panel behind it.
/// </summary>
public sealed class ListEdges : Graphic
{
    [Authored] private ScrollViewBase list = null!;

    /// <summary>The height of the shade.</summary>
    [Authored] private float depth = 72;

    private Gradient? above;
    private Gradient? below;

    protected override void Draw(Painter painter)
    {
        var (content, view, own) = (list.ContentBounds, list.ViewBounds, Rect.Rect);
        var opacity = painter.Opacity;
        if (above is null || below is null)
        {
            var ground = SceneObject.GetComponentInParent<Panel>()?.Ground ?? Color;
            (above, below) = (Gradient.Vertical(ground, ground.WithAlpha(0)), Gradient.Vertical(ground.WithAlpha(0), ground));
        }
        Shade(above, content.YMax - view.YMax, own.YMax - depth);
        Shade(below, view.YMin - content.YMin, own.YMin);
        painter.Opacity = opacity;

        // The shade fades in as the first row leaves the view.
        void Shade(Gradient shade, float hidden, float from)
        {
            painter.Opacity = opacity * Math.Clamp(hidden / depth, 0, 1);
            if (painter.Opacity > 0)
                painter.FillRect(new(own.X, from, own.Width, depth), shade);
        }
    }
}
