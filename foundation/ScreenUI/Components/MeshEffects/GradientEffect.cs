/*
 * Bakes a gradient into a texture strip one pixel thick and gives it to the object's image as a
 * sprite. The subclasses choose the axis in UpdateTexture, which calls Bake; enabling the
 * component and setting Gradient both lead there. Bake needs the image that OnCreated looks up,
 * and does nothing without it or without a gradient.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Fills the image on its object with colours that change along one side.</summary>
[Requires(typeof(Image))]
public abstract class GradientEffect : Component
{
    [Authored] private protected Gradient? gradient;
    [Authored] private protected int textureMaxSize = 64;
    private Image image = null!;
    private Texture? texture;
    private Sprite? sprite;

    public Gradient? Gradient
    {
        get => gradient;
        set
        {
            gradient = value;
            UpdateTexture();
        }
    }

    /// <summary>Updates the texture with the colours.</summary>
    public virtual void UpdateTexture() { }

    protected virtual void OnGradientDestroyed() => sprite = null;

    /// <summary>Draws the colours into a texture, one pixel for each step, from the left or from the bottom.</summary>
    private protected void Bake(bool isHorizontal)
    {
        if (image == null || gradient is null)
            return;

        // The loop divides by length - 1, so a size of 1 would give 0 / 0; two pixels are the
        // least.
        var length = Math.Max(2, textureMaxSize);
        var pixels = new byte[length * 4];
        for (var i = 0; i < length; i++)
        {
            var color = gradient.ColorAt(i / (length - 1f));
            // With length 64, step 0 of a vertical strip goes to row 63 and step 63 to row 0. The
            // colour parts are multiplied by alpha below: red 1 at alpha 0.5 is stored as 128.
            var at = (isHorizontal ? i : length - 1 - i) * 4;
            (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (ToByte(color.R * color.A),
                ToByte(color.G * color.A), ToByte(color.B * color.A), ToByte(color.A));
        }

        var (width, height) = isHorizontal ? (length, 1) : (1, length);
        if (texture is not null && texture.Width == width && texture.Height == height)
        {
            texture.SetPixels(pixels);
        }
        else
        {
            texture?.Dispose();
            texture = Texture.FromPixels(width, height, pixels);
        }
        image.Sprite = sprite = new(texture);
    }

    protected override void OnCreated() => image = GetComponent<Image>()!;

    protected override void OnEnabled() => UpdateTexture();

    protected override void OnDestroyed()
    {
        // Another sprite set in the meantime stays. Clearing comes before Dispose, so the image
        // doesn't keep a sprite whose texture is gone.
        if (image != null && ReferenceEquals(image.Sprite, sprite))
            image.Sprite = null;
        OnGradientDestroyed();
        texture?.Dispose();
    }

    private static byte ToByte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}

public sealed class GradientHorizontalEffect : GradientEffect
{
    public override void UpdateTexture() => Bake(isHorizontal: true);
}

public sealed class GradientVerticalEffect : GradientEffect
{
    public override void UpdateTexture() => Bake(isHorizontal: false);
}
