using Nightlore.Engine;

namespace Brindle;

/// <summary>Alters the vertices of the graphic on its object while it is enabled.</summary>
public abstract class MeshEffect : Component, IMeshModifier
{
    /// <summary>Not called for a mesh without vertices.</summary>
    protected abstract void ModifyMesh(Mesh mesh);

    public void Modify(Mesh mesh)
    {
        if (mesh.Positions.Count > 0)
            ModifyMesh(mesh);
    }

    public void SetVerticesDirtySafe()
    {
        if (GetComponent<Graphic>() is { } graphic)
            graphic.MarkVertices();
    }

    protected override void OnEnabled() => SetVerticesDirtySafe();

    protected override void OnDisabled() => SetVerticesDirtySafe();
}
