using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a mesh that fills what a camera sees.</summary>
public sealed class CameraFullScreenQuadController : Component
{
    private Mesh? mesh;

    /// <summary>Made once; later calls return the same, whatever they ask for.</summary>
    public Mesh GetOrCreateFullScreenMesh(Camera camera, float z) => mesh ??= QuadMesh.FillView(camera, z);
}
