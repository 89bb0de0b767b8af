namespace Nightlore.Engine;

/// <summary>Something that is drawn: a graphic of a canvas, or a renderer in the world.</summary>
public abstract class Drawable : Component
{
    [Authored] private Color color = Color.White;

    public virtual Color Color { get => color; set => color = value; }

    /// <summary>The area that the drawing may cover, in the object's own space. While this area is out of sight, the object isn't drawn.</summary>
    protected internal abstract Rect Bounds { get; }

    /// <summary>The texture that the object shows. If a camera draws into this texture, that camera is drawn first.</summary>
    protected internal virtual Texture? ShownTexture => null;

    /// <summary>Draws in the object's own space, with y upwards. The painter's transform, clips and opacity are already set.</summary>
    protected internal abstract void Draw(Painter painter);

    protected override void OnEnabled() => Host.Part<CanvasTree>().Add(this);

    protected override void OnDisabled() => Host.Part<CanvasTree>().Remove(this);
}

/// <summary>
/// A figure, sprite, mesh or particle. On the object layer `UI` below a canvas it is part of that canvas; otherwise cameras draw it.
/// </summary>
public abstract class WorldRenderer : Drawable
{
    [Authored] private int sortingLayer;
    [Authored] private int order;

    /// <summary>The area that the drawing may cover, in the object's own space.</summary>
    public Rect LocalBounds => Bounds;

    public int SortingLayer { get => sortingLayer; set { sortingLayer = value; Host.Part<CanvasTree>().Invalidate(); } }
    public int SortingOrder { get => order; set { order = value; Host.Part<CanvasTree>().Invalidate(); } }
}
