using System.Globalization;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// The game's texts: one JSON file per table and language, and further ones per feature (`UI.Shop_en.json`), which are merged.
/// </summary>
public sealed class StringTables
{
    private const string PreferenceKey = "selected-locale";
    private const string DefaultCode = "en";

    /// <summary>Refuses a file in which two texts have the same key: the first would never be shown.</summary>
    private static readonly JsonSerializerOptions eachOnce = new() { AllowDuplicateProperties = false };

    private readonly Host host;
    private readonly List<string> folders = [];
    private readonly Dictionary<(string Table, string Code), Dictionary<string, string>> loaded = [];
    private readonly HashSet<string> missed = [];
    private readonly HashSet<string> broken = [];
    private Locale? selected;

    /// <summary>The system's language for menus, which may differ from the one for dates. Read before the game sets its own.</summary>
    private static readonly string displayLanguage;

    static StringTables() => displayLanguage = CultureInfo.CurrentUICulture.Name;

    public StringTables(Host host) => this.host = host;

    public event Action<Locale>? SelectedLocaleChanged;

    /// <summary>The languages, in the order in which they are offered.</summary>
    public IReadOnlyList<Locale> Locales { get; } =
    [
        new("ja", "日本語", CultureInfo.GetCultureInfo("ja-JP")),
        new("en", "English", CultureInfo.GetCultureInfo("en-US")),
        new("ko", "한국어", CultureInfo.GetCultureInfo("ko-KR")),
        new("zh-TW", "繁體中文", CultureInfo.GetCultureInfo("zh-TW")),
        new("zh-CN", "简体中文", CultureInfo.GetCultureInfo("zh-CN")),
    ];

    /// <summary>The table for keys that name none.</summary>
    public string DefaultTable => "UI";

    /// <summary>Searched in this order for keys without a table.</summary>
    public string[] SharedTables { get; set; } = ["UI", "Monsters"];

    public TextFormatter Formatter => field ??= new(this);

    /// <summary>Saved for the next start. At first, it is the system's language if the game has it, otherwise English.</summary>
    public Locale SelectedLocale
    {
        get
        {
            if (selected is null)
                Apply(FindLocale(host.Part<Preferences>().GetString(PreferenceKey)) ?? FindNearest(displayLanguage) ?? FindLocale(DefaultCode)!);
            return selected!;
        }
        set
        {
            if (value == selected)
                return;
            host.Part<Preferences>().SetString(PreferenceKey, value.Code);
            Apply(value);
            SelectedLocaleChanged.Tell(value, "another language");
        }
    }

    public Locale? FindLocale(string code) => Locales.FirstOrDefault(x => x.Code == code);

    public void AddFolder(string folder)
    {
        folders.Add(folder);
        loaded.Clear();
    }

    /// <summary>Reads the files again and updates all labels.</summary>
    public void Reload()
    {
        loaded.Clear();
        missed.Clear();
        broken.Clear();
        if (selected is not null)
            SelectedLocaleChanged.Tell(selected, "another language");
    }

    /// <summary>Whether a file of the table can't be read, so that it is unknown which texts are missing. Known only for tables that were requested.</summary>
    public bool IsBroken(string table) => broken.Contains(table);

    /// <summary>The names of all tables.</summary>
    public IEnumerable<string> Names =>
        folders.Where(Directory.Exists).SelectMany(x => Directory.EnumerateFiles(x, "*_*.json")).Select(TableOf).Distinct();

    /// <summary>Returns the unformatted entries of a table, as they are in the files.</summary>
    public IReadOnlyDictionary<string, string> EntriesOf(string table, Locale locale)
    {
        if (loaded.TryGetValue((table, locale.Code), out var entries))
            return entries;

        entries = [];
        loaded.Add((table, locale.Code), entries);
        foreach (var folder in folders.Where(Directory.Exists))
        {
            foreach (var file in Directory.EnumerateFiles(folder, $"*_{locale.Code}.json").Where(x => TableOf(x) == table).Order(StringComparer.Ordinal))
                Merge(file, entries);
        }
        return entries;
    }

    /// <summary>The unformatted text, or null when no table has the entry.</summary>
    public string? Find(string? table, string entry, Locale? locale = null)
    {
        locale ??= SelectedLocale;
        if (table is { Length: > 0 })
            return EntriesOf(table, locale).GetValueOrDefault(entry);
        foreach (var shared in SharedTables)
        {
            if (EntriesOf(shared, locale).TryGetValue(entry, out var text))
                return text;
        }
        return null;
    }

    /// <summary>Returns the text, by default in the selected language. For a missing one, returns its key and logs a warning once.</summary>
    public string Get(string? table, string entry, object? arguments = null, Locale? locale = null, bool escapes = false)
    {
        locale ??= SelectedLocale;
        if (Find(table, entry, locale) is not { } text)
        {
            if (!IsBroken(table is { Length: > 0 } ? table : DefaultTable) && missed.Add($"{locale.Code}/{table}/{entry}"))
                Log.Warning($"No text '{table}/{entry}' in {locale}");
            return entry;
        }
        return text.Contains('{') ? Formatter.Format(text, arguments, locale, escapes) : text;
    }

    private void Apply(Locale locale)
    {
        selected = locale;
        // Set for the whole process: a culture that is set only for the current task is lost when that task ends.
        if (locale.Culture is { } culture)
            CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = culture;
        host.Part<FontLibrary>().Language = locale.Code;
    }

    /// <param name="culture">A language of the system, such as "zh-HK" or "zh-Hant-HK".</param>
    internal Locale? FindNearest(string culture)
    {
        var parts = culture.Split('-');
        if (parts[0] != "zh")
            return FindLocale(parts[0]);
        // Hong Kong and Macau write as Taiwan does, unless the script is named.
        var isTraditional = parts.Contains("Hant") || !parts.Contains("Hans") && parts[^1] is "TW" or "HK" or "MO";
        return FindLocale(isTraditional ? "zh-TW" : "zh-CN");
    }

    /// <summary>A table may be spread over several files, such as "UI" over "UI_en.json" and "UI.Shop_en.json".</summary>
    private static string TableOf(string file)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        return name[..name.LastIndexOf('_')].Split('.')[0];
    }

    private void Merge(string file, Dictionary<string, string> entries)
    {
        try
        {
            foreach (var (key, text) in JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file), eachOnce)!)
            {
                if (!entries.TryAdd(key, text))
                    Log.Error($"{file}: '{key}' is already in another file of this table; the first one counts.");
            }
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            broken.Add(TableOf(file));
            Log.Error(e is JsonException fault ? JsonFault.Describe(file, fault) : $"{file}: {e.Message}");
        }
    }
}
