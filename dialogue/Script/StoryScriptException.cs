namespace Nightlore;

/// <summary>One mistake in a story's file.</summary>
public sealed record StoryMistake(string File, int Row, string Message)
{
    /// <summary>What is wrong, as it stands in the row. None when it is the whole row.</summary>
    public string? Word { get; init; }

    /// <summary>0 when only the row is known.</summary>
    public int Column { get; init; }

    public override string ToString() => $"{File}({Row}{(Column > 0 ? $",{Column}" : "")}): {Message}";
}

/// <summary>A part of a row can't be read.</summary>
/// <param name="word">That part, as it stands in the row.</param>
public sealed class StorySyntaxException(string word, string message) : FormatException(message)
{
    public string Word => word;
}

/// <summary>A story can't be read, or did something that can't be done.</summary>
public sealed class StoryScriptException : Exception
{
    public StoryScriptException(string message, Exception? reason = null) : base(message, reason) { }

    public StoryScriptException(IReadOnlyList<StoryMistake> mistakes) : base(string.Join('\n', mistakes)) => Mistakes = mistakes;

    /// <summary>All that are in the file.</summary>
    public IReadOnlyList<StoryMistake> Mistakes { get; } = [];

    /// <summary>The rest of the file, to look for others in it.</summary>
    public StoryProgram? Readable { get; init; }
}
