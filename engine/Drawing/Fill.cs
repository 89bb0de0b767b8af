namespace Nightlore.Engine;

/// <summary>What a shape is filled or lined with: a colour, or a gradient multiplied by the colour.</summary>
public readonly record struct Fill(Color Color, Gradient? Gradient = null)
{
    public static implicit operator Fill(Color color) => new(color);
    public static implicit operator Fill(Gradient gradient) => new(Color.White, gradient);
}
