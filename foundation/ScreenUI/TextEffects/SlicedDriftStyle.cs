using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Unfolds every letter about its diagonal, its two halves from opposite sides. The letters start one after another, and all end in their places.
/// </summary>
public sealed class SlicedDriftStyle(Label textMesh, float orbit) : ITypewriterStyle
{
    public VertexDataUpdateFlags VertexDataUpdateFlags => VertexDataUpdateFlags.Positions | VertexDataUpdateFlags.Colors;

    public void OnStartStyle(TypeWriterStyleInputs IN) => Show(IN, 0);

    public void OnUpdateStyle(TypeWriterStyleInputs IN) => Show(IN, null);

    public void OnCompleteStyle(TypeWriterStyleInputs IN) => Show(IN, 1);

    private void Show(TypeWriterStyleInputs IN, float? progress)
    {
        var layout = textMesh.Layout;
        var quads = layout.Alter();
        var characters = layout.Characters;
        for (var i = IN.CharStartIndex; i < Math.Min(IN.CharStartIndex + IN.CharLength, quads.Length); i++)
        {
            if (characters[i].IsSpace || characters[i].IsNewLine)
                continue;
            var start = IN.Duration * i / IN.CharLength;
            Fold(ref quads[i], layout.QuadOf(i), progress ?? (IN.Duration > start ? Math.Clamp((IN.Elapsed - start) / (IN.Duration - start), 0, 1) : 1));
        }
    }

    private void Fold(ref TextQuad quad, in TextQuad place, float progress)
    {
        quad.TakeCorners(place);
        if (progress == 1)
        {
            quad.SetColor(place.BottomLeftColor);
            return;
        }

        var diagonal = place.TopRight - place.BottomLeft;
        var axis = diagonal.Length() > 0.00001f ? Vector2.Normalize(diagonal) : Vector2.Zero;
        var pivot = new Vector2(place.BottomLeft.X, (place.BottomLeft.Y + place.TopRight.Y) / 2);
        var angle = orbit * (1 - Math.Clamp(Maths.Easing.OutBack(progress), 0, 1));
        quad.TopLeft = pivot + Turn(place.TopLeft - pivot, axis, -angle);
        quad.BottomRight = pivot + Turn(place.BottomRight - pivot, axis, angle);

        var light = Math.Clamp(4 * progress, 0, 1);
        var color = place.BottomLeftColor;
        quad.SetColor(new(color.R * light, color.G * light, color.B * light, color.A * light));
    }

    /// <summary>Turns a point about a line in the plane, and returns its position as seen from the front.</summary>
    private static Vector2 Turn(Vector2 point, Vector2 axis, float degrees)
    {
        if (axis == Vector2.Zero)
            return point;
        var turned = Vector3.Transform(new(point, 0), Quaternion.CreateFromAxisAngle(new(axis, 0), degrees * MathF.PI / 180));
        return new(turned.X, turned.Y);
    }
}
