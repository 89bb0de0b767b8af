namespace Nightlore.Engine;

/// <summary>A sprite that stands in the world.</summary>
public sealed class SpriteRenderer : WorldRenderer
{
    [Authored] private Sprite? sprite;
    [Authored] private bool flipX;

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

    public bool FlipX { get => flipX; set => flipX = value; }

    public event Action<SpriteRenderer>? SpriteChanged;

    protected internal override Rect Bounds => sprite?.WorldBounds ?? default;

    protected internal override void Draw(Painter painter)
    {
        if (sprite is not null)
            painter.DrawSprite(sprite, sprite.WorldBounds, Color, flipX ? Mirror.Horizontal : Mirror.None);
    }
}
