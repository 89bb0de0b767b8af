using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// Maps addresses to files. A file's folder isn't part of its name; of files with the same name, the one in the folder added first is used.
/// Only files that were found in the folders can be loaded, so no address can lead to any other file.
/// </summary>
internal sealed class AssetIndex
{
    private readonly Dictionary<string, List<string>> filesByName = new(StringComparer.Ordinal);
    private readonly Dictionary<string, PictureParts> pictures = new(StringComparer.Ordinal);
    private readonly HashSet<string> files = new(StringComparer.Ordinal);
    private readonly HashSet<string> extensions = new(StringComparer.OrdinalIgnoreCase);
    private readonly DateTime readAt = DateTime.UtcNow;

    /// <param name="Parts">The name of each part with its x, y, width and height, from the picture's top left corner.</param>
    private sealed record PictureParts(string File, JsonElement Parts);

    public IEnumerable<string> Names => filesByName.Keys.Concat(pictures.Keys).Distinct();

    public void AddFolder(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            files.Add(file);
            extensions.Add(Path.GetExtension(file));
            Add(Path.GetFileName(file), file);
            Add(Path.GetFileNameWithoutExtension(file), file);
        }
        AddPictures(folder);
    }

    /// <summary>All names without a file extension, each once.</summary>
    public IEnumerable<string> Addresses => Names.Where(x => !extensions.Contains(Path.GetExtension(x)));

    /// <summary>Whether files were added, deleted or written since the folder was read.</summary>
    public bool HasChanged(string folder)
    {
        string[] now = Directory.Exists(folder) ? Directory.GetFiles(folder, "*", SearchOption.AllDirectories) : [];
        return now.Any(x => !files.Contains(x) || File.GetLastWriteTimeUtc(x) > readAt)
            || now.Length < files.Count(x => x.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal));
    }

    public IEnumerable<string> FilesOf(string address) =>
        Find(filesByName, address) is { } files ? files
        : Find(pictures, address) is { } picture ? [picture.File]
        : [];

    /// <summary>Returns the x, y, width and height of a part, from the picture's top left corner, or null if the picture has no such part.</summary>
    public float[]? PartOf(string address, string part) =>
        Find(pictures, address) is { } picture && picture.Parts.TryGetProperty(part, out var sides)
            ? [.. sides.EnumerateArray().Select(static x => x.GetSingle())] : null;

    /// <summary>Whether the address has this part. An empty part means the whole file.</summary>
    public bool HasPart(string address, string part) => part.Length == 0 || PartOf(address, part) is not null;

    /// <summary>
    /// Searches for the address as written, then without folder, then without extension. What follows a dot is an extension only if a file has it.
    /// </summary>
    private T? Find<T>(Dictionary<string, T> all, string address) where T : class
    {
        if (all.TryGetValue(address, out var found))
            return found;
        var name = address[(address.LastIndexOf('/') + 1)..];
        return all.GetValueOrDefault(name)
            ?? (extensions.Contains(Path.GetExtension(name)) ? all.GetValueOrDefault(Path.GetFileNameWithoutExtension(name)) : null);
    }

    private void Add(string name, string file)
    {
        if (!filesByName.TryGetValue(name, out var files))
            filesByName.Add(name, files = []);
        if (!files.Contains(file))
            files.Add(file);
    }

    private void AddPictures(string folder)
    {
        var index = Path.Combine(folder, "pictures.json");
        if (!File.Exists(index))
            return;
        try
        {
            foreach (var picture in JsonElement.Parse(File.ReadAllBytes(index)).EnumerateObject())
                pictures.TryAdd(picture.Name, new(Path.Combine(folder, picture.Value.GetProperty("File").GetString()!), picture.Value.GetProperty("Parts")));
        }
        catch (JsonException e)
        {
            Log.Error($"{index}: {e.Message}");
        }
    }
}
