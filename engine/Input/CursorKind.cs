namespace Nightlore.Engine;

public enum CursorKind
{
    Arrow,

    /// <summary>Over what can be pressed.</summary>
    Hand,

    /// <summary>Over what can be typed into.</summary>
    Caret,
    Waiting,
}
