namespace Brindle;

/// <summary>The parts of a character's drawing that a style changes.</summary>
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

/// <summary>The characters that a style must draw, and the progress of the effect.</summary>
/// <param name="CharStartIndex">The index of the first character.</param>
/// <param name="CharLength">The number of characters.</param>
/// <param name="Elapsed">Seconds since the effect began.</param>
/// <param name="Duration">Seconds for one character of a typewriter effect, or for all characters of a title card.</param>
public readonly record struct TypeWriterStyleInputs(int CharStartIndex, int CharLength, float Elapsed, float Duration);

/// <summary>Draws the characters of a text while they appear.</summary>
public interface ITypewriterStyle
{
    void OnStartStyle(TypeWriterStyleInputs IN);
    void OnUpdateStyle(TypeWriterStyleInputs IN);
    void OnCompleteStyle(TypeWriterStyleInputs IN);
    VertexDataUpdateFlags VertexDataUpdateFlags { get; }
}
