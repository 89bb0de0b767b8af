namespace Nightlore.Engine;

/// <summary>Free triangles in the world.</summary>
public sealed class MeshRenderer : WorldRenderer
{
    public Mesh? Mesh { get; set; }
    public Texture? Texture { get; set; }

    /// <summary>Without one, the texture is drawn as it is.</summary>
    public Material? SharedMaterial { get; set; }

    /// <summary>This renderer's own values for the material.</summary>
    public PropertyBlock Properties { get; } = new();

    protected internal override Rect Bounds => Mesh?.Bounds ?? default;

    protected internal override Texture? ShownTexture => Texture;

    protected internal override void Draw(Painter painter)
    {
        if (Mesh is not { } mesh)
            return;
        if (SharedMaterial is { } material)
            painter.DrawMesh(mesh, material, Texture, Color, Properties);
        else
            painter.DrawMesh(mesh, Texture, Color);
    }
}
