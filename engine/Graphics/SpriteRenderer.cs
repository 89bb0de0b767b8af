namespace Nightlore.Engine;

/// <summary>A sprite that stands in the world.</summary>
public sealed class SpriteRenderer : WorldRenderer
{
    [Authored] private Sprite? sprite;
    [Authored] private bool flipX;

    public Sprite? Sprite { get => sprite; set => sprite = value; }
    public bool FlipX { get => flipX; set => flipX = value; }

    protected internal override Rect Bounds => sprite?.WorldBounds ?? default;

    protected internal override void Draw(Painter painter)
    {
        if (sprite is not null)
            painter.DrawSprite(sprite, sprite.WorldBounds, Color, flipX ? Mirror.Horizontal : Mirror.None);
    }
}
