namespace Nightlore.Engine;

/// <summary>
/// A picture that components on its object may alter: its vertices, what it is filled with, or both.
/// Only then is it drawn as a mesh.
/// </summary>
public abstract class AlterableGraphic : Graphic
{
    private Mesh? altered;
    private Material? ownMaterial;
    private Material? shownMaterial;
    private PropertyBlock? values;
    private IShapeModifier? shape;

    /// <summary>What the picture is filled with.</summary>
    public Material? Material
    {
        get => ownMaterial ?? Host.Part<PlainMaterial>().Value;
        set
        {
            ownMaterial = value;
            MarkVertices();
        }
    }

    public override void MarkVertices()
    {
        (shownMaterial, values, shape) = (ownMaterial, null, null);
        var isAltered = ownMaterial is not null;
        var modifiers = 0;
        var components = SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (!components[i].IsRunning)
                continue;
            if (components[i] is IMeshModifier)
            {
                modifiers++;
                shape = components[i] as IShapeModifier;
            }
            if (components[i] is not IMaterialModifier modifier)
                continue;
            isAltered = true;
            (shownMaterial, values) = (modifier.GetModifiedMaterial(shownMaterial ?? Material), modifier.Properties);
        }
        if (modifiers != 1 || ownMaterial is not null)
            shape = null;
        altered = isAltered || modifiers > 0 ? altered ?? new() : null;
    }

    protected internal sealed override void Draw(Painter painter)
    {
        if (altered is null)
            DrawUnaltered(painter);
        else if (shape is null || !TryDrawShape(painter, shape))
            DrawAltered(painter, altered);
    }

    private protected abstract void DrawUnaltered(Painter painter);

    private protected abstract void AddQuad(Mesh mesh);

    private protected virtual bool TryDrawShape(Painter painter, IShapeModifier only) => false;

    private void DrawAltered(Painter painter, Mesh mesh)
    {
        mesh.Clear();
        AddQuad(mesh);
        if (mesh.Positions.Count == 0)
            return;

        var components = SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IMeshModifier modifier && components[i].IsRunning)
                modifier.Modify(mesh);
        }
        if (shownMaterial is null)
            painter.DrawMesh(mesh, ShownTexture);
        else
            painter.DrawMesh(mesh, shownMaterial, ShownTexture, null, values);
    }
}

/// <summary>The material for graphics that have none of their own: it shows their picture in their colour.</summary>
public sealed class PlainMaterial : IDisposable
{
    private const string Source = """
        uniform shader _BaseMap;
        half4 main(float2 at) { return _BaseMap.eval(at); }
        """;

    public Material Value { get; } = new(new Effect("Plain", Source));

    public void Dispose() => Value.Effect.Dispose();
}
