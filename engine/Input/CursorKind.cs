namespace Nightlore.Engine;

public enum CursorKind
{
    Arrow,

    /// <summary>Over objects that can be pressed.</summary>
    Hand,

    /// <summary>Over text fields.</summary>
    Caret,
    Waiting,
}
