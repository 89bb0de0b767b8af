using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Collects the quads of altered characters and draws them with one picture.</summary>
internal sealed class TextMesh
{
    private const int MostVertices = 65532;

    private Vector2[] positions = new Vector2[256];
    private Vector2[] places = new Vector2[256];
    private VertexColor[] colors = new VertexColor[256];
    private ushort[] triangles = MakeTriangles(256);
    private int count;

    public bool IsFull => count >= MostVertices;

    /// <param name="box">The part of the character's own rect that is drawn, as fractions of it; may reach beyond.</param>
    /// <param name="ink">Replaces red, green and blue, and multiplies the opacity.</param>
    public void Add(in TextQuad quad, Rect box, Rect place, Vector2 offset, Color? ink)
    {
        if (count + 4 > positions.Length)
            Grow();
        Set(quad, box.Min, place.Min, offset, ink);
        Set(quad, new(box.XMin, box.YMax), new(place.XMin, place.YMax), offset, ink);
        Set(quad, box.Max, place.Max, offset, ink);
        Set(quad, new(box.XMax, box.YMin), new(place.XMax, place.YMin), offset, ink);
    }

    public void Draw(Painter painter, Texture texture)
    {
        if (count == 0)
            return;
        painter.DrawMesh(new MeshSpans(positions.AsSpan(0, count), places.AsSpan(0, count), colors.AsSpan(0, count), triangles.AsSpan(0, count / 4 * 6)), texture);
        count = 0;
    }

    private void Set(in TextQuad quad, Vector2 at, Vector2 place, Vector2 offset, Color? ink)
    {
        positions[count] = quad.PointAt(at) + offset;
        places[count] = place;
        var color = quad.ColorAt(at);
        colors[count] = ink is { } other ? other with { A = other.A * color.A } : color;
        count++;
    }

    private void Grow()
    {
        var size = positions.Length * 2;
        Array.Resize(ref positions, size);
        Array.Resize(ref places, size);
        Array.Resize(ref colors, size);
        triangles = MakeTriangles(size);
    }

    /// <summary>Two triangles a quad, which meet along the line from the lower left to the upper right corner.</summary>
    private static ushort[] MakeTriangles(int vertices)
    {
        var triangles = new ushort[vertices / 4 * 6];
        ReadOnlySpan<int> corners = [0, 1, 2, 2, 3, 0];
        for (var i = 0; i < triangles.Length; i++)
            triangles[i] = (ushort)(i / 6 * 4 + corners[i % 6]);
        return triangles;
    }
}
