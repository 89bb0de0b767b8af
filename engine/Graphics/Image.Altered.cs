using System.Numerics;

namespace Nightlore.Engine;

public sealed partial class Image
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

    /// <summary>Only a picture that something alters is drawn as a mesh.</summary>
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

    private void DrawAltered(Painter painter, Mesh mesh)
    {
        if (shape is not null && (sprite is null || kind == ImageKind.Plain && !keepAspect && !cover))
        {
            var rect = kind == ImageKind.Filled ? Part(Rect.Rect) : Rect.Rect;
            if (rect.Width <= 0 || rect.Height <= 0 || shape.TryDraw(painter, rect, sprite, Color))
                return;
        }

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
            painter.DrawMesh(mesh, sprite?.Texture);
        else
            painter.DrawMesh(mesh, shownMaterial, sprite?.Texture, null, values);
    }

    private void AddQuad(Mesh mesh)
    {
        var whole = Rect.Rect;
        if (keepAspect && sprite is not null)
        {
            var size = sprite.Size * Math.Min(whole.Width / sprite.Size.X, whole.Height / sprite.Size.Y);
            var corner = whole.Min + (whole.Size - size) * Rect.Pivot;
            whole = new(corner.X, corner.Y, size.X, size.Y);
        }
        var shown = kind == ImageKind.Filled ? Part(whole) : whole;
        if (shown.Width <= 0 || shown.Height <= 0)
            return;

        var places = sprite?.TexturePlaces ?? new(0, 0, 1, 1);
        var (from, to) = ((shown.Min - whole.Min) / whole.Size, (shown.Max - whole.Min) / whole.Size);
        mesh.AddQuad(shown, Engine.Rect.FromMinMax(places.Min + places.Size * from, places.Min + places.Size * to), Color);
    }
}

/// <summary>What graphics are filled with that have no material of their own: their picture in their colour.</summary>
public sealed class PlainMaterial : IDisposable
{
    private const string Source = """
        uniform shader _BaseMap;
        half4 main(float2 at) { return _BaseMap.eval(at); }
        """;

    public PlainMaterial(Host host)
    {
        _ = host;
        Value = new(new Effect("Plain", Source));
    }

    public Material Value { get; }

    public void Dispose() => Value.Effect.Dispose();
}
