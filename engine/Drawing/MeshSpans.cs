using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A mesh in the caller's own arrays. Texture coordinates and colours are one per position, or none at all.</summary>
public readonly ref struct MeshSpans(
    ReadOnlySpan<Vector2> positions, ReadOnlySpan<Vector2> textureCoordinates, ReadOnlySpan<VertexColor> colors, ReadOnlySpan<ushort> triangles)
{
    public ReadOnlySpan<Vector2> Positions { get; } = positions;
    public ReadOnlySpan<Vector2> TextureCoordinates { get; } = textureCoordinates;
    public ReadOnlySpan<VertexColor> Colors { get; } = colors;
    public ReadOnlySpan<ushort> Triangles { get; } = triangles;

    public Rect Bounds
    {
        get
        {
            if (Positions.IsEmpty)
                return default;
            Vector2 min = Positions[0], max = min;
            foreach (var position in Positions)
            {
                min = Vector2.Min(min, position);
                max = Vector2.Max(max, position);
            }
            return Rect.FromMinMax(min, max);
        }
    }
}
