using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The line between the tip of the swinging rod and the cork.</summary>
public sealed class FishingLine : Graphic
{
    private const float Width = 4;
    private const int Pieces = 16;

    /// <summary>Place of the rod's tip, as a share of its picture's size.</summary>
    private static readonly Vector2 tip = new(0.734f, 0.867f);

    [Authored] private RectTransform rod = null!;
    [Authored] private RectTransform end = null!;

    /// <summary>A curve that starts in the rod's direction and hangs down to the cork.</summary>
    protected override void Draw(Painter painter)
    {
        var (from, to) = (Here(rod, rod.Rect.Min + tip * rod.Rect.Size), Here(end, default));
        var bend = new Vector2(to.X, from.Y);
        var last = from;
        for (var i = 1; i <= Pieces; i++)
        {
            var part = (float)i / Pieces;
            var next = Vector2.Lerp(Vector2.Lerp(from, bend, part), Vector2.Lerp(bend, to, part), part);
            painter.DrawLine(last, next, Width, Color);
            last = next;
        }
    }

    private Vector2 Here(RectTransform other, Vector2 point)
    {
        var place = Rect.InverseTransformPoint(other.TransformPoint(new(point, 0)));
        return new(place.X, place.Y);
    }
}
