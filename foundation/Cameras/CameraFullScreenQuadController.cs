using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a mesh that fills what a camera sees.</summary>
public sealed class CameraFullScreenQuadController : Component
{
    private Mesh? mesh;

    /// <summary>Creates the mesh at the first call. Later calls return the same mesh, whatever their arguments.</summary>
    public Mesh GetOrCreateFullScreenMesh(Camera camera, float z) => mesh ??= QuadMesh.FillView(camera, z);
}
