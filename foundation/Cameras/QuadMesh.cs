using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Creates rectangular meshes. The order of corners is lower left, upper left, upper right, lower right.</summary>
internal static class QuadMesh
{
    /// <summary>Returns a mesh that fills a camera's view at a distance: in world space for an orthographic camera, else in the camera's own space.</summary>
    public static Mesh FillView(Camera camera, float z)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        if (camera.Orthographic)
        {
            var (low, high) = (camera.ViewportToWorldPoint(new(0, 0, z)), camera.ViewportToWorldPoint(new(1, 1, z)));
            (corners[0], corners[1], corners[2], corners[3]) = (low, low with { Y = high.Y }, high, high with { Y = low.Y });
        }
        else
        {
            camera.GetFrustumCorners(z, corners);
        }
        return Create(corners);
    }

    public static void GetCorners(Vector3 size, in Matrix4x4 worldToLocal, Span<Vector3> corners)
    {
        var half = size / 2;
        (corners[0], corners[1], corners[2], corners[3]) = (new(-half.X, -half.Y, half.Z), new(-half.X, half.Y, half.Z), half, new(half.X, -half.Y, half.Z));
        for (var i = 0; i < 4; i++)
            corners[i] = Vector3.Transform(corners[i], worldToLocal);
    }

    /// <summary>Creates a flat mesh; the depth of the corners is ignored.</summary>
    public static Mesh Create(ReadOnlySpan<Vector3> corners)
    {
        var mesh = new Mesh();
        ReadOnlySpan<Vector2> places = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
        for (var i = 0; i < 4; i++)
            mesh.AddVertex(new(corners[i].X, corners[i].Y), places[i], VertexColor.White);
        mesh.AddTriangle(0, 1, 3);
        mesh.AddTriangle(2, 3, 1);
        return mesh;
    }
}
