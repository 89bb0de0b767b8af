namespace Nightlore.Studio;

/// <summary>One file of the sample world.</summary>
/// <param name="File">Its name in the world's folder, which is flat: the name without ending is the address.</param>
/// <param name="Recipe">Everything that the file depends on. While it stays the same, the file is kept.</param>
/// <param name="Make">Writes the file to the given path, and further files beside it if needed.</param>
public sealed record Work(string File, string Recipe, Action<string> Make)
{
    /// <summary>Named parts of a picture: x, y, width, height. The part without a name is shown for the address alone.</summary>
    public Dictionary<string, int[]> Parts { get; init; } = [];

    /// <summary>Other addresses that show the same picture.</summary>
    public string[] Aliases { get; init; } = [];
}

/// <summary>Lists the files of one kind that the sample world needs. A new kind needs a new maker and a line in Program.cs.</summary>
public interface IMaker
{
    IEnumerable<Work> Works(string content);

    /// <summary>Whether to keep a file of an earlier run that the maker doesn't list at the moment.</summary>
    bool Keeps(string file) => false;
}
