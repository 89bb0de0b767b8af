using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Gives the cells of a short list positions of their own, such as seats round a fire or stations along a path. If there are more cells than
/// positions, another round begins, moved by a step, and the object grows. Cells need <c>LayoutElement ignore="true"</c>, so that no layout moves them.
/// </summary>
public sealed class CellPlaces : Graphic
{
    [Authored] private List<Vector2> places = [];
    [Authored] private Vector2 step;

    /// <summary>The distance between the dots of the path that joins the cells; 0 for no path.</summary>
    [Authored] private float dots;
    [Authored] private float dotSize = 10;

    /// <summary>The distance that the path keeps from the centre of each cell.</summary>
    [Authored] private float around;
    private float height;

    protected override void OnCreated()
    {
        base.OnCreated();
        height = Rect.Height;
    }

    protected override void OnLateUpdate()
    {
        var cells = Transform.Children;
        for (var i = 0; i < cells.Count && places.Count > 0; i++)
        {
            var place = places[i % places.Count] + step * (i / places.Count);
            if (cells[i] is RectTransform cell && cell.AnchoredPosition != place)
                cell.AnchoredPosition = place;
        }
        var rounds = Math.Max(0, (cells.Count - 1) / Math.Max(1, places.Count));
        if (step != default && Rect.Height != height + rounds * Math.Abs(step.Y))
            Rect.SetSizeWithCurrentAnchors(1, height + rounds * Math.Abs(step.Y));
    }

    protected override void Draw(Painter painter)
    {
        var cells = Transform.Children;
        for (var i = 1; i < cells.Count && dots > 0; i++)
        {
            var (from, to) = (MiddleOf(cells[i - 1]), MiddleOf(cells[i]));
            var (way, length) = (Vector2.Normalize(to - from), Vector2.Distance(from, to));
            var count = (int)((length - 2 * around) / dots);
            for (var dot = 0; dot <= count; dot++)
            {
                var at = from + way * (length / 2 + (dot - count / 2f) * dots);
                painter.FillOval(new(at.X - dotSize / 2, at.Y - dotSize / 2, dotSize, dotSize), Color);
            }
        }
    }

    private static Vector2 MiddleOf(Transform cell) =>
        new Vector2(cell.LocalPosition.X, cell.LocalPosition.Y) + (cell is RectTransform rect ? rect.Rect.Center : default);
}
