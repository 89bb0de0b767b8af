using System.Numerics;

namespace Nightlore.Engine;

public enum TextAlign
{
    Left,
    Center,
    Right,

    /// <summary>Both edges are straight, except in the last line of a paragraph.</summary>
    Justified,
}

public enum TextVerticalAlign
{
    Top,
    Middle,
    Bottom,
}

/// <summary>What happens to text that is larger than its box.</summary>
public enum TextOverflow
{
    /// <summary>It is drawn beyond the box.</summary>
    Overflow,

    /// <summary>It ends in three dots.</summary>
    Ellipsis,

    /// <summary>Lines that don't fit are left out.</summary>
    Truncate,

    /// <summary>It is cut into pages, one of which is shown.</summary>
    Page,
}

[Flags]
public enum TextFlags
{
    None = 0,
    Bold = 1,
    Italic = 2,
    Underline = 4,
    Strikethrough = 8,
}

/// <param name="Width">How far it reaches beyond the letters.</param>
public readonly record struct TextOutline(Color Color, float Width);

/// <param name="Offset">y grows upwards.</param>
/// <param name="Blur">The width over which it fades.</param>
public readonly record struct TextShadow(Color Color, Vector2 Offset, float Blur = 0);

/// <summary>Everything that decides how a text is laid out and drawn, except its colour.</summary>
public sealed record TextFormat
{
    public static readonly TextFormat Default = new();

    /// <summary>Used instead of <see cref="Family"/>, if set.</summary>
    public FontAsset? Font { get; init; }

    /// <summary>"sans", "serif" or an installed family; empty for the default font.</summary>
    public string Family { get; init; } = "";

    /// <summary>Such as "ja", "ko" or "zh-Hans"; empty for the language of the game.</summary>
    public string Language { get; init; } = "";

    public float Size { get; init; } = 34;
    public TextFlags Flags { get; init; }
    public TextAlign Align { get; init; }
    public TextVerticalAlign VerticalAlign { get; init; }
    public bool Wraps { get; init; } = true;
    public TextOverflow Overflow { get; init; }

    /// <summary>The distance from one line to the next at <see cref="Size"/>; 0 takes the font's own.</summary>
    public float LineHeight { get; init; }

    /// <summary>More space between lines, in hundredths of the size.</summary>
    public float LineSpacing { get; init; }

    /// <summary>More space between paragraphs, in hundredths of the size.</summary>
    public float ParagraphSpacing { get; init; }

    /// <summary>More space between characters, in hundredths of the size.</summary>
    public float CharacterSpacing { get; init; }

    /// <summary>Uses the largest whole size from <see cref="MinSize"/> to <see cref="MaxSize"/> at which the text fits its box.</summary>
    public bool AutoSize { get; init; }

    public float MinSize { get; init; } = 18;
    public float MaxSize { get; init; } = 72;

    /// <summary>Laid over each line, and multiplied by the colour.</summary>
    public Gradient? Gradient { get; init; }

    public TextOutline? Outline { get; init; }
    public TextShadow? Shadow { get; init; }
}
