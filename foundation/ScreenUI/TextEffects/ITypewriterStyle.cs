namespace Brindle;

/// <summary>What of a character's drawing a style writes.</summary>
[Flags]
public enum VertexDataUpdateFlags
{
    None = 0,
    Positions = 1,
    Colors = 16,
}

public enum TypewriterStyleGroup
{
    Character = 0,
    Word = 1,
    Line = 2,
    Everything = 3,
}

/// <summary>Which characters a style is asked for, and how far the reveal is.</summary>
/// <param name="CharStartIndex">The first character.</param>
/// <param name="CharLength">How many there are.</param>
/// <param name="Elapsed">Seconds since the reveal began.</param>
/// <param name="Duration">Seconds for one character of a typewriter, for all of a title card.</param>
public readonly record struct TypeWriterStyleInputs(int CharStartIndex, int CharLength, float Elapsed, float Duration);

/// <summary>Draws the characters of a text on their way from unseen to shown.</summary>
public interface ITypewriterStyle
{
    void OnStartStyle(TypeWriterStyleInputs IN);
    void OnUpdateStyle(TypeWriterStyleInputs IN);
    void OnCompleteStyle(TypeWriterStyleInputs IN);
    VertexDataUpdateFlags VertexDataUpdateFlags { get; }
}
