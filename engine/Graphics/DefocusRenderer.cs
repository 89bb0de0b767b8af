namespace Nightlore.Engine;

/// <summary>
/// Draws the picture of a sprite renderer again, blurred, on top of it, with the weight as its opacity. The blurred picture is made once for each sprite.
/// </summary>
public sealed class DefocusRenderer : WorldRenderer
{
    /// <summary>The blurred picture is this high in pixels: details are gone anyway.</summary>
    private const int Height = 292;

    [Authored] private SpriteRenderer? source;
    [Authored] private float weight;

    /// <summary>Radius in pixels of the blurred picture.</summary>
    [Authored] private float radius = 1.6f;
    private Sprite? blurredSprite;
    private Texture? blurred;

    public SpriteRenderer? Source { get => source != null ? source : null; set => source = value; }

    /// <summary>0 is sharp, 1 is out of focus.</summary>
    public float Weight { get => weight; set => weight = value; }

    /// <summary>Large enough to contain the source wherever it is.</summary>
    protected internal override Rect Bounds => weight > 0 && Source is not null ? new(-1e4f, -1e4f, 2e4f, 2e4f) : default;

    protected internal override void Draw(Painter painter)
    {
        if (weight <= 0 || Source is not { Shown: { } sprite, IsRunning: true, Color.A: > 0 } shown)
            return;
        if (!ReferenceEquals(sprite, blurredSprite))
        {
            blurred?.Dispose();
            (blurred, blurredSprite) = (sprite.CopyOutOfFocus((int)MathF.Round(Height * sprite.WorldBounds.Width / sprite.WorldBounds.Height), radius), sprite);
        }
        painter.Transform(shown.Transform.LocalToWorld * Transform.WorldToLocal);
        var color = shown.Color;
        painter.DrawTexture(blurred!, sprite.WorldBounds, color with { A = color.A * Math.Clamp(weight, 0, 1) });
    }

    protected override void OnDestroyed() => blurred?.Dispose();
}
