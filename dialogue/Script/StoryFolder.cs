namespace Nightlore;

/// <summary>All stories of the content, for tools and tests.</summary>
public static class StoryFolder
{
    public static string PathIn(string content) => Path.Combine(content, "stories");

    public static IEnumerable<string> FilesIn(string content) =>
        Directory.Exists(PathIn(content)) ? Directory.GetFiles(PathIn(content), "*" + StoryProgram.FileEnding).Order(StringComparer.Ordinal) : [];

    /// <summary>The keys that other languages must have, by string table: the English stands in the stories themselves.</summary>
    public static Dictionary<string, IReadOnlyCollection<string>> TextsIn(string content) => FilesIn(content).Select(StoryCompiler.Read)
        .ToDictionary(x => x.Name, x => (IReadOnlyCollection<string>)[.. x.Lines.Keys.Select(id => DialogueScriptLineProvider.TrimLinePrefix(id)!)]);
}
