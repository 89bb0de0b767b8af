using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// Colours, text styles, panels, icons and sounds by name, merged from all files of the theme folders, so that all screens look alike.
/// </summary>
public sealed class Theme
{
    private static readonly PanelStyle missingPanel = new() { Fill = [new(1, 0, 1)] };
    private static readonly TextStyle missingText = new() { Color = new(1, 0, 1) };

    private readonly Dictionary<string, Color> colors = [];
    private readonly Dictionary<string, PanelStyle> panels = [];
    private readonly Dictionary<string, TextStyle> texts = [];
    private readonly Dictionary<string, string> icons = [];
    private readonly Dictionary<string, string> sounds = [];
    private readonly Dictionary<string, string> origins = [];
    private readonly List<string> folders = [];
    private readonly HashSet<string> missed = [];
    private readonly StyleReader styles;

    public Theme(Host host)
    {
        styles = new(ColorOf);
        host.Part<TemplateValueParser>().Add(ColorOf);
    }

    /// <summary>Raised when the theme was read again, so that everything drawn with it updates its look.</summary>
    public event Action? Changed;

    /// <summary>Reads the files in a folder. A file may use the colours of files before it by name.</summary>
    public void AddFolder(string folder)
    {
        folders.Add(folder);
        Read(folder);
    }

    public void Reload()
    {
        colors.Clear();
        panels.Clear();
        texts.Clear();
        icons.Clear();
        sounds.Clear();
        origins.Clear();
        missed.Clear();
        foreach (var folder in folders)
            Read(folder);
        Changed.Tell("another theme");
    }

    /// <summary>A colour by name, with its opacity as in `lamp500/30`, or as #RRGGBB.</summary>
    public Color ColorOf(string text)
    {
        var parts = text.Split('/');
        if (!colors.TryGetValue(parts[0], out var color) && !Color.TryParse(parts[0], out color))
            throw new FormatException($"'{text}' is no colour{NearMiss.Hint(parts[0], colors.Keys)}");
        return parts.Length == 1 ? color : color.WithAlpha(float.Parse(parts[1], System.Globalization.CultureInfo.InvariantCulture) / 100);
    }

    public PanelStyle Panel(string name) => Find(panels, name, "panel", missingPanel);

    public TextStyle Text(string name) => Find(texts, name, "text style", missingText);

    /// <summary>Returns an icon as an SVG path on a grid of 48 x 48, where y grows downwards.</summary>
    public string Icon(string name) => Find(icons, name, "icon", "M6 6H42V42H6Z M6 6L42 42 M42 6L6 42");

    /// <summary>The address of the sound for an occasion such as "press", or null if the theme has none.</summary>
    public string? Sound(string occasion) => sounds.GetValueOrDefault(occasion);

    public IReadOnlyCollection<string> PanelNames => panels.Keys;
    public IReadOnlyCollection<string> TextNames => texts.Keys;
    public IReadOnlyCollection<string> IconNames => icons.Keys;
    public IReadOnlyDictionary<string, Color> Colors => colors;

    private T Find<T>(Dictionary<string, T> all, string name, string kind, T missing)
    {
        if (all.TryGetValue(name, out var found))
            return found;
        if (missed.Add(kind + name))
            Log.Error($"The theme has no {kind} '{name}'{NearMiss.Hint(name, all.Keys)}");
        return missing;
    }

    private void Read(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        foreach (var file in Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
        {
            try
            {
                Merge(file);
            }
            catch (Exception e) when (e is JsonException or IOException or FormatException)
            {
                Log.Error(e is JsonException fault ? JsonFault.Describe(file, fault) : $"{file}: {e.Message}");
            }
        }
    }

    private void Merge(string file)
    {
        using var source = JsonDocument.Parse(File.ReadAllText(file), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        foreach (var section in source.RootElement.EnumerateObject())
        {
            foreach (var entry in section.Value.EnumerateObject())
            {
                var key = $"{section.Name} '{entry.Name}'";
                if (!origins.TryAdd(key, file))
                    throw new FormatException($"{key} is already given in {origins[key]}");
                try
                {
                    Add(section.Name, entry);
                }
                catch (Exception e) when (e is FormatException or InvalidOperationException)
                {
                    throw new FormatException($"{key}: {e.Message}");
                }
            }
        }
    }

    private void Add(string section, JsonProperty entry)
    {
        switch (section)
        {
            case "colors": colors.Add(entry.Name, ColorOf(entry.Value.GetString()!)); break;
            case "panels": panels.Add(entry.Name, styles.ReadPanel(entry.Value)); break;
            case "texts": texts.Add(entry.Name, styles.ReadText(entry.Value)); break;
            case "icons": icons.Add(entry.Name, entry.Value.GetString()!); break;
            case "sounds": sounds.Add(entry.Name, entry.Value.GetString()!); break;
            default: throw new FormatException($"no section is called so{NearMiss.Hint(section, ["colors", "panels", "texts", "icons", "sounds"])}");
        }
    }
}
