namespace Nightlore.Studio;

/// <summary>One file of the sample world.</summary>
/// <param name="File">Its name in the world's folder, which is flat: the name without ending is the address.</param>
/// <param name="Recipe">All that decides how it turns out. While it stays the same, the file is kept.</param>
/// <param name="Make">Writes the file at the path it is given, and whatever belongs beside it.</param>
public sealed record Work(string File, string Recipe, Action<string> Make)
{
    /// <summary>Named parts of a picture: x, y, width, height. The part without a name is what the bare address shows.</summary>
    public Dictionary<string, int[]> Parts { get; init; } = [];

    /// <summary>Other addresses that show the same picture.</summary>
    public string[] Aliases { get; init; } = [];
}

/// <summary>Knows which files of one kind the sample world needs. A new kind is a new maker and one line in Program.cs.</summary>
public interface IMaker
{
    IEnumerable<Work> Works(string content);

    /// <summary>Whether a file that it made before stays, though it knows of none just now.</summary>
    bool Keeps(string file) => false;
}
