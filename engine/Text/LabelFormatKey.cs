namespace Nightlore.Engine;

/// <summary>What a label adds to its style of the theme. Labels with the same key share one format.</summary>
internal readonly record struct LabelFormatKey
{
    public required string Style { get; init; }
    public FontAsset? Font { get; init; }
    public string Language { get; init; }
    public float Size { get; init; }
    public float MinSize { get; init; }
    public TextFlags Flags { get; init; }
    public TextAlign Align { get; init; }
    public TextVerticalAlign VerticalAlign { get; init; }
    public bool Wraps { get; init; }
    public TextOverflow Overflow { get; init; }
    public float CharacterSpacing { get; init; }
    public float LineSpacing { get; init; }
    public TextOutline? Outline { get; init; }
    public TextShadow? Shadow { get; init; }
    public Gradient? Gradient { get; init; }

    public TextFormat ToFormat(TextStyle style)
    {
        var size = Size > 0 ? Size : style.Size;
        return new()
        {
            Font = Font,
            Family = style.Serif ? FontFamilies.Serif : "",
            Language = Language,
            Size = size,
            AutoSize = MinSize > 0 && MinSize < size,
            MinSize = MinSize,
            MaxSize = size,
            Flags = style.Bold ? Flags | TextFlags.Bold : Flags,
            Align = Align,
            VerticalAlign = VerticalAlign,
            Wraps = Wraps,
            Overflow = Overflow,
            LineHeight = style.Line * size / style.Size,
            LineSpacing = LineSpacing,
            CharacterSpacing = CharacterSpacing,
            Outline = Outline,
            Shadow = Shadow,
            Gradient = Gradient,
        };
    }
}
