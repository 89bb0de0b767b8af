namespace Nightlore.Engine;

/// <summary>The style that tags give to some characters in a row.</summary>
internal readonly record struct TextSpan()
{
    public TextFlags Flags { get; init; }

    /// <summary>The text's own colour when empty.</summary>
    public Color? Color { get; init; }

    public float Alpha { get; init; } = 1;

    /// <summary>In units; 0 for that of the text.</summary>
    public float Size { get; init; }

    public float Scale { get; init; } = 1;

    /// <summary>Upwards, as a fraction of the size around it.</summary>
    public float BaselineShift { get; init; }

    public string? Family { get; init; }
    public TextAlign? Align { get; init; }
    public bool NoBreak { get; init; }

    public float SizeIn(float textSize) => (Size > 0 ? Size : textSize) * Scale;
}
