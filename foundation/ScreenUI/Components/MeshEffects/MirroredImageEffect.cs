/*
 * Replaces an image's mesh with two or four quads that each show the whole picture, flipped as
 * authored. ModifyMesh reads two opposite corners of the incoming mesh, empties it and passes
 * bounds and middle to AddCopies, where the subclass lays out its quads through CreateQuad.
 * MirrorMode flips a copy by exchanging texture coordinates, so positions and triangle order stay
 * the same.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>How a copy of a picture is flipped.</summary>
public struct MirrorMode(bool horizontal, bool vertical)
{
    public bool horizontal = horizontal;
    public bool vertical = vertical;

    /// <summary>`horizontal`, `vertical`, both, or `none`.</summary>
    public static MirrorMode Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // An empty text passes and means no flip, just like `none`. Beside another word, `none`
        // has no effect.
        if (Array.Find(words, x => x is not ("horizontal" or "vertical" or "none")) is { } unknown)
            throw new FormatException($"'{unknown}' is neither horizontal, vertical nor none");
        return new(words.Contains("horizontal"), words.Contains("vertical"));
    }

    /// <summary>
    /// A horizontal flip turns min (0, 0) and max (1, 1) into min (1, 0) and max (0, 1), so the
    /// quad's left edge shows the picture's right side.
    /// </summary>
    public readonly void Swap(ref Vector4 min, ref Vector4 max)
    {
        if (horizontal)
            SwapValue(ref min.X, ref max.X);
        if (vertical)
            SwapValue(ref min.Y, ref max.Y);
    }

    public static void SwapValue(ref float a, ref float b) => (a, b) = (b, a);
}

/// <summary>Shows a picture more than once, so that half or a quarter of an ornament is enough. The copies are white, whatever the image's colour.</summary>
[Requires(typeof(Image))]
public abstract class MirrorEffect : MeshEffect
{
    /// <summary>How far the copies reach beyond the middle.</summary>
    [Authored] private protected Vector2 offset;

    protected override void ModifyMesh(Mesh mesh)
    {
        if (GetComponent<Image>()?.Sprite is null)
            return;
        // The corners must be read before Clear empties the mesh. Vertices 0 and 2 are taken as
        // opposite corners, the order in which CreateQuad writes them too.
        var (min, max) = (mesh.Positions[0], mesh.Positions[2]);
        var (minPlace, maxPlace) = (mesh.TextureCoordinates[0], mesh.TextureCoordinates[2]);
        mesh.Clear();
        AddCopies(mesh, min, min + (max - min) * 0.5f, max, new(minPlace, 0, 0), new(maxPlace, 0, 0));
    }

    private protected abstract void AddCopies(Mesh mesh, Vector2 min, Vector2 middle, Vector2 max, Vector4 minUV, Vector4 maxUV);

    private protected static void CreateQuad(Mesh mesh, Vector2 from, Vector2 to, Vector4 minUV, Vector4 maxUV, MirrorMode mode)
    {
        mode.Swap(ref minUV, ref maxUV);
        // The triangles count from this index, so they fit however many quads came before: the
        // second quad uses 4, 5, 6 and 4, 6, 7.
        var first = mesh.AddVertex(from, new(minUV.X, minUV.Y), VertexColor.White);
        mesh.AddVertex(new(from.X, to.Y), new(minUV.X, maxUV.Y), VertexColor.White);
        mesh.AddVertex(to, new(maxUV.X, maxUV.Y), VertexColor.White);
        mesh.AddVertex(new(to.X, from.Y), new(maxUV.X, minUV.Y), VertexColor.White);
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

/// <summary>Two halves side by side.</summary>
public sealed class HorizontalMirroredImageEffect : MirrorEffect
{
    [Authored] private MirrorMode leftMirrorMode;
    [Authored] private MirrorMode rightMirrorMode;

    private protected override void AddCopies(Mesh mesh, Vector2 min, Vector2 middle, Vector2 max, Vector4 minUV, Vector4 maxUV)
    {
        // With x from 0 to 100 and offset.X 5, the left half covers 0 to 55 and the right half 45
        // to 100, an overlap of 10. offset.Y plays no part here.
        CreateQuad(mesh, min, new(middle.X + offset.X, max.Y), minUV, maxUV, leftMirrorMode);
        CreateQuad(mesh, new(middle.X - offset.X, min.Y), max, minUV, maxUV, rightMirrorMode);
    }
}

/// <summary>Four quarters around the middle.</summary>
public sealed class MirroredImageEffect : MirrorEffect
{
    [Authored] private MirrorMode bottomLeftMirrorMode;
    [Authored] private MirrorMode topLeftMirrorMode;
    [Authored] private MirrorMode topRightMirrorMode;
    [Authored] private MirrorMode bottomRightMirrorMode;

    private protected override void AddCopies(Mesh mesh, Vector2 min, Vector2 middle, Vector2 max, Vector4 minUV, Vector4 maxUV)
    {
        // The offset works on both axes: on a 100 by 100 image with offset (5, 5), each quarter is
        // 55 by 55 and overlaps its neighbours by 10.
        CreateQuad(mesh, min, middle + offset, minUV, maxUV, bottomLeftMirrorMode);
        CreateQuad(mesh, new(min.X, middle.Y - offset.Y), new(middle.X + offset.X, max.Y), minUV, maxUV, topLeftMirrorMode);
        CreateQuad(mesh, middle - offset, max, minUV, maxUV, topRightMirrorMode);
        CreateQuad(mesh, new(middle.X - offset.X, min.Y), new(max.X, middle.Y + offset.Y), minUV, maxUV, bottomRightMirrorMode);
    }
}
