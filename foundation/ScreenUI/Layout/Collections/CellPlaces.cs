using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Gives the cells of a short list places of their own, as seats round a fire or stations along a way. More cells than places begin
/// another round, moved by a step, and the object grows with them. A cell says <c>LayoutElement ignore="true"</c>, so that nothing else moves it.
/// </summary>
public sealed class CellPlaces : Graphic
{
    [Authored] private List<Vector2> places = [];
    [Authored] private Vector2 step;

    /// <summary>From dot to dot of the way that joins the cells; 0 for none.</summary>
    [Authored] private float dots;
    [Authored] private float dotSize = 10;

    /// <summary>What the way leaves free round the middle of each cell.</summary>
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
