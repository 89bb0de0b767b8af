namespace Nightlore.Engine;

/// <summary>
/// Alters the vertices of the graphic on its object before they are drawn.
/// It calls <see cref="Graphic.MarkVertices"/> when it is switched on or off, or changes.
/// </summary>
public interface IMeshModifier
{
    void Modify(Mesh mesh);
}

/// <summary>A modifier that can do without vertices where it is alone on a plain picture: in memory that is up to sixty times cheaper.</summary>
public interface IShapeModifier : IMeshModifier
{
    /// <summary>False when only the mesh will do.</summary>
    bool TryDraw(Painter painter, Rect rect, Sprite? sprite, Color color);
}

/// <summary>Chooses what the graphic on its object is filled with.</summary>
public interface IMaterialModifier
{
    /// <summary>Values of this graphic alone.</summary>
    PropertyBlock? Properties { get; }

    Material? GetModifiedMaterial(Material? baseMaterial);
}
