using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The panels of a page before their turn, in moonlight and thinly outlined: no page begins empty.</summary>
public sealed class ComicPencil : ShapedGraphic
{
    [Authored] private Color line = Color.White;

    /// <summary>What falls on the pictures.</summary>
    [Authored] private Color moonlight = Color.Parse("8FB0C8").WithAlpha(0.66f);
    private List<ComicPanel> panels = [];

    protected override void Draw(Painter painter)
    {
        painter.FillPath(Shape, Color);
        foreach (var panel in panels)
        {
            painter.Save();
            painter.Transform(panel.Transform.LocalToWorld * Transform.WorldToLocal);
            panel.Sketch(painter, moonlight);
            painter.Restore();
        }
        painter.StrokePath(Shape, 3, line);
    }

    protected override VectorPath MakeShape(Rect rect)
    {
        var page = new VectorPath();
        panels = [.. GetComponentsInChildren<ComicPanel>()];
        foreach (var panel in panels)
            page.AddPolygon([.. panel.OwnCorners.Select(x => Flat(Transform.InverseTransformPoint(panel.Transform.TransformPoint(new(x, 0)))))]);
        return page.Close();
    }

    private static Vector2 Flat(Vector3 point) => new(point.X, point.Y);
}
