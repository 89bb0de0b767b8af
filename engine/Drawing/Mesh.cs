using System.Numerics;
using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>
/// Triangles with texture coordinates and a colour per vertex. Texture coordinates run from (0, 0), the lower left corner, to (1, 1).
/// The lists may be changed freely between two drawings; clear and refill a mesh rather than making a new one.
/// </summary>
public sealed class Mesh
{
    public List<Vector2> Positions { get; } = [];
    public List<Vector2> TextureCoordinates { get; } = [];
    public List<VertexColor> Colors { get; } = [];
    public List<ushort> Triangles { get; } = [];

    public Rect Bounds => Spans.Bounds;

    public void Clear()
    {
        Positions.Clear();
        TextureCoordinates.Clear();
        Colors.Clear();
        Triangles.Clear();
    }

    public int AddVertex(Vector2 position, Vector2 textureCoordinates, VertexColor color)
    {
        Positions.Add(position);
        TextureCoordinates.Add(textureCoordinates);
        Colors.Add(color);
        return Positions.Count - 1;
    }

    public void AddTriangle(int a, int b, int c)
    {
        Triangles.Add((ushort)a);
        Triangles.Add((ushort)b);
        Triangles.Add((ushort)c);
    }

    public void AddQuad(Rect rect, Rect textureCoordinates, VertexColor color)
    {
        var first = AddVertex(rect.Min, textureCoordinates.Min, color);
        AddVertex(new(rect.X, rect.YMax), new(textureCoordinates.X, textureCoordinates.YMax), color);
        AddVertex(rect.Max, textureCoordinates.Max, color);
        AddVertex(new(rect.XMax, rect.Y), new(textureCoordinates.XMax, textureCoordinates.Y), color);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first, first + 2, first + 3);
    }

    internal MeshSpans Spans => new(
        CollectionsMarshal.AsSpan(Positions), CollectionsMarshal.AsSpan(TextureCoordinates),
        CollectionsMarshal.AsSpan(Colors), CollectionsMarshal.AsSpan(Triangles));
}
