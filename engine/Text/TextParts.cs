namespace Nightlore.Engine;

/// <summary>A line of a laid out text. Measures are those of the line's box, from the baseline.</summary>
public struct TextLine
{
    public int First { get; internal set; }

    /// <summary>One past the last character, the line end included.</summary>
    public int End { get; internal set; }

    /// <summary>One past the last character that can be seen.</summary>
    public int VisibleEnd { get; internal set; }

    public float Left { get; internal set; }
    public float Width { get; internal set; }
    public float Ascent { get; internal set; }
    public float Descent { get; internal set; }

    /// <summary>How far the baseline is below the upper edge of the text.</summary>
    public float Baseline { get; internal set; }

    public int Page { get; internal set; }

    internal bool EndsParagraph;
    internal bool HasEllipsis;
}

public readonly record struct TextWord(int First, int End);

public readonly record struct TextPage(int FirstLine, int EndLine, int First, int End);
