namespace Nightlore.Engine;

/// <summary>One way in which a figure moves. Motions set its value; breath, feelings and speech are added to it in every frame.</summary>
public sealed class FigureParameter(string id, float min, float @default, float max)
{
    public string Id { get; } = id;
    public float Min { get; } = min;
    public float Default { get; } = @default;
    public float Max { get; } = max;

    public float Value { get; set => field = Math.Clamp(value, Min, Max); } = @default;

    /// <summary>What the figure shows in this frame.</summary>
    public float Shown { get; set => field = Math.Clamp(value, Min, Max); } = @default;
}

/// <summary>All layers with the same name, and the colours that tint them.</summary>
public sealed class FigureLayer(string name)
{
    public string Name => name;
    public Color Color { get; set; } = Color.White;

    /// <summary>White changes nothing.</summary>
    public Color Multiply { get; set; } = Color.White;

    /// <summary>Black changes nothing.</summary>
    public Color Screen { get; set; } = Color.Black;

    public Color Tint => Color * Multiply;
}
