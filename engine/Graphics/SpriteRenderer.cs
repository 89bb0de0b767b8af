using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A sprite in the world.</summary>
public sealed class SpriteRenderer : WorldRenderer
{
    [Authored] private Sprite? sprite;
    [Authored] private Material? material;

    /// <summary>Drawn as large as this; the sprite's own size where it is 0.</summary>
    [Authored] private Vector2 size;

    /// <summary>From the object's place to the sprite's pivot, for pictures whose foot isn't in their middle.</summary>
    [Authored] private Vector2 offset;
    private readonly Mesh quad = new();

    public event Action<SpriteRenderer>? SpriteChanged;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (ReferenceEquals(sprite, value))
                return;
            sprite = value;
            SpriteChanged.Tell(this, "another sprite");
        }
    }

    /// <summary>Drawn instead of the sprite, if set: another picture of the same thing, such as a wide one for a wide window.</summary>
    public Sprite? Instead
    {
        get;
        set
        {
            if (ReferenceEquals(field, value))
                return;
            field = value;
            SpriteChanged.Tell(this, "another sprite");
        }
    }

    public Sprite? Shown => Instead ?? sprite;

    /// <summary>Without one, the sprite is drawn as it is.</summary>
    public Material? SharedMaterial { get => material; set => material = value; }

    /// <summary>This renderer's own values for the material.</summary>
    public PropertyBlock Properties { get; } = new();

    public Vector2 Size
    {
        get => size != Vector2.Zero ? size : Shown?.WorldBounds.Size ?? Vector2.Zero;
        set => size = value;
    }

    protected internal override Rect Bounds =>
        Shown is not { } sprite ? default : new(offset.X - sprite.Pivot.X * Size.X, offset.Y - sprite.Pivot.Y * Size.Y, Size.X, Size.Y);

    protected internal override Texture? ShownTexture => Shown?.Texture;

    protected internal override void Draw(Painter painter)
    {
        if (Shown is not { } sprite)
            return;
        if (material is null)
        {
            painter.DrawSprite(sprite, Bounds, Color);
            return;
        }

        // A material fills a rect with a whole texture, so a part of one has to be a mesh.
        quad.Clear();
        quad.AddQuad(Bounds, sprite.TextureCoordinates, VertexColor.White);
        painter.DrawMesh(quad, material, sprite.Texture, Color, Properties);
    }
}
