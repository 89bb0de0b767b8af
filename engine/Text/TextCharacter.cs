namespace Nightlore.Engine;

/// <summary>What a reader sees as one character, with its place in the layout.</summary>
public struct TextCharacter
{
    /// <summary>Where it starts in the text as it was given, tags included.</summary>
    public int Source { get; internal set; }

    /// <summary>The first code point; 0xFFFC for a picture.</summary>
    public int Code { get; internal set; }

    public int Line { get; internal set; }

    /// <summary>Where the character begins, counted from the left edge of the box.</summary>
    public float Origin { get; internal set; }

    public float Advance { get; internal set; }

    public readonly bool IsNewLine => Code == '\n';
    public readonly bool IsSpace => (Traits & TextTraits.Space) != 0;

    internal TextTraits Traits;
    internal short Span;
    internal short GlyphCount;

    /// <summary>The first of its glyphs, or the number of its picture.</summary>
    internal int Glyph;

    /// <summary>The advance at size 1.</summary>
    internal float Width;
}

[Flags]
internal enum TextTraits : byte
{
    None = 0,
    Space = 1,
    CanBreakBefore = 2,

    /// <summary>As wide as it is high: justified lines may stretch beside it.</summary>
    Wide = 4,
    Picture = 8,

    /// <summary>A line had better end before it than within the phrases on either side.</summary>
    StartsPhrase = 16,
}
