using System.Text.Json.Nodes;

namespace Duskmere;

/// <summary>
/// A content file that several features write: besides "StoryPresets.json" there may be "StoryPresets.Stage.json" and others.
/// Readers see one file with the entries of all.
/// </summary>
public static class SpreadFile
{
    /// <summary>Not every system's own patterns know what a dot before a star means.</summary>
    private static readonly EnumerationOptions byName = new() { MatchType = MatchType.Simple, AttributesToSkip = 0 };

    /// <summary>The file itself first, then its further parts.</summary>
    public static string[] PartsOf(string path)
    {
        var folder = Path.GetDirectoryName(path)!;
        if (!File.Exists(path)) return [];
        return [path, .. Directory.GetFiles(folder, Path.GetFileNameWithoutExtension(path) + ".*.json", byName).Order(StringComparer.Ordinal)];
    }

    public static bool IsPart(string file) => Path.GetFileNameWithoutExtension(file).Contains('.');

    /// <exception cref="ContentException">Two parts have the same entry.</exception>
    public static string Read(string path) => Read(PartsOf(path), File.ReadAllText);

    /// <param name="parts">The paths of the file and its further parts.</param>
    /// <param name="readText">Returns the text at a path.</param>
    /// <exception cref="ContentException">Two parts have the same entry.</exception>
    public static string Read(string[] parts, Func<string, string> readText)
    {
        if (parts.Length == 1) return readText(parts[0]);

        var whole = Parse(parts[0], readText(parts[0]));
        foreach (var part in parts[1..])
            Merge(whole, Parse(part, readText(part)), Path.GetFileName(part));
        return whole.ToJsonString();
    }

    private static JsonObject Parse(string file, string text)
    {
        try
        {
            return JsonNode.Parse(text) as JsonObject ?? throw new ContentException($"{Path.GetFileName(file)} is no object.");
        }
        catch (System.Text.Json.JsonException mistake)
        {
            throw new ContentException($"{Path.GetFileName(file)}, line {mistake.LineNumber + 1}: {mistake.Message}", mistake);
        }
    }

    private static void Merge(JsonObject into, JsonObject from, string file)
    {
        foreach (var (key, value) in from.ToArray())
        {
            from.Remove(key);
            if (!into.ContainsKey(key)) into.Add(key, value);
            else if (into[key] is JsonObject known && value is JsonObject more) Merge(known, more, file);
            else throw new ContentException($"{file}: \"{key}\" is already in another part of this file.");
        }
    }
}
