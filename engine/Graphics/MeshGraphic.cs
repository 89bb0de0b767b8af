namespace Nightlore.Engine;

/// <summary>Free triangles on a canvas; modifiers on the same object may alter them.</summary>
public abstract class MeshGraphic : Graphic
{
    private readonly Mesh mesh = new();
    private bool isStale = true;

    public abstract Texture? Texture { get; }

    /// <summary>The vertices must be made anew before the next drawing.</summary>
    public override void MarkVertices() => isStale = true;

    protected abstract void Fill(Mesh mesh);

    protected override void OnRectChanged() => MarkVertices();

    protected internal override void Draw(Painter painter)
    {
        if (isStale)
        {
            isStale = false;
            mesh.Clear();
            Fill(mesh);
            var components = SceneObject.Components;
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is IMeshModifier modifier && components[i].IsRunning)
                    modifier.Modify(mesh);
            }
        }
        painter.DrawMesh(mesh, Texture, Color);
    }
}
