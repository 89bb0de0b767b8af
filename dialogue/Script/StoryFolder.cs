using Duskmere;

namespace Nightlore;

/// <summary>All stories of the content, for tools and tests.</summary>
public static class StoryFolder
{
    public static string PathIn(string content) => Path.Combine(content, "stories");

    public static IEnumerable<string> FilesIn(string content) =>
        Directory.Exists(PathIn(content)) ? Directory.GetFiles(PathIn(content), "*" + StoryProgram.FileEnding).Order(StringComparer.Ordinal) : [];

    /// <summary>The keys that other languages must have, by string table: the English is in the stories themselves.</summary>
    public static Dictionary<string, IReadOnlyCollection<string>> TextsIn(string content) => FilesIn(content).Select(StoryCompiler.Read)
        .GroupBy(TableOf)
        .ToDictionary(x => x.Key,
            x => (IReadOnlyCollection<string>)[.. x.SelectMany(y => y.Lines.Keys).Select(id => DialogueScriptLineProvider.TrimLinePrefix(id)!)]);

    /// <summary>Short stories may share a table, which their header adds to the two that all have.</summary>
    private static string TableOf(StoryProgram story) =>
        story.FindNode(StoryProgram.StartNode)?.Headers.GetValueOrDefault(StoryEventHeaderKeys.Localization)?.ElementAtOrDefault(2) ?? story.Name;
}
