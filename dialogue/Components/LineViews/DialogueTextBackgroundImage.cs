/*
 * Gives other code the colour of one authored image to read and set, and lets it change the alpha
 * alone.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The picture behind a text box.</summary>
public sealed class DialogueTextBackgroundImage : Component
{
    [Authored] private Image image = null!;

    public Color Color => image.Color;
    public float Alpha => image.Color.A;

    public void SetColor(Color color) => image.Color = color;

    public void SetAlpha(float alpha) => image.Color = image.Color.WithAlpha(alpha);
}
