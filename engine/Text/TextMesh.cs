using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Collects the quads of altered characters and draws them with one picture.</summary>
internal sealed class TextMesh
{
    private const int MaxVertices = 65532;

    private Vector2[] positions = new Vector2[256];
    private Vector2[] uvs = new Vector2[256];
    private VertexColor[] colors = new VertexColor[256];
    private ushort[] triangles = MakeTriangles(256);
    private int count;

    public bool IsFull => count >= MaxVertices;

    /// <param name="box">The part of the character's own rect that is drawn, as fractions of it; may reach beyond.</param>
    /// <param name="overrideColor">Replaces red, green and blue, and multiplies the opacity.</param>
    public void Add(in TextQuad quad, Rect box, Rect uv, Vector2 offset, Color? overrideColor)
    {
        if (count + 4 > positions.Length)
            Grow();
        Set(quad, box.Min, uv.Min, offset, overrideColor);
        Set(quad, new(box.XMin, box.YMax), new(uv.XMin, uv.YMax), offset, overrideColor);
        Set(quad, box.Max, uv.Max, offset, overrideColor);
        Set(quad, new(box.XMax, box.YMin), new(uv.XMax, uv.YMin), offset, overrideColor);
    }

    public void Draw(Painter painter, Texture texture)
    {
        if (count == 0)
            return;
        painter.DrawMesh(new MeshSpans(positions.AsSpan(0, count), uvs.AsSpan(0, count), colors.AsSpan(0, count), triangles.AsSpan(0, count / 4 * 6)), texture);
        count = 0;
    }

    private void Set(in TextQuad quad, Vector2 at, Vector2 uv, Vector2 offset, Color? overrideColor)
    {
        positions[count] = quad.PointAt(at) + offset;
        uvs[count] = uv;
        var color = quad.ColorAt(at);
        colors[count] = overrideColor is { } other ? other with { A = other.A * color.A } : color;
        count++;
    }

    private void Grow()
    {
        var size = positions.Length * 2;
        Array.Resize(ref positions, size);
        Array.Resize(ref uvs, size);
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
