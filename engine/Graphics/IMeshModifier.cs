namespace Nightlore.Engine;

/// <summary>
/// Alters the vertices of the graphic on its object before they are drawn.
/// It calls <see cref="Graphic.MarkVertices"/> when it is switched on or off, or changes.
/// </summary>
public interface IMeshModifier
{
    void Modify(Mesh mesh);
}

/// <summary>
/// A modifier that can draw a plain picture without a mesh if no other modifies it. Without a graphics card, that is up to sixty times faster.
/// </summary>
public interface IShapeModifier : IMeshModifier
{
    /// <summary>Returns false if only a mesh can show the result.</summary>
    bool TryDraw(Painter painter, Rect rect, Sprite? sprite, Color color);
}

/// <summary>Chooses what the graphic on its object is filled with.</summary>
public interface IMaterialModifier
{
    /// <summary>The material's values for this graphic alone.</summary>
    PropertyBlock? Properties { get; }

    Material? GetModifiedMaterial(Material? baseMaterial);
}
