/*
 * Builds the route table from JSON files and answers lookups in it. Load reads the files in a
 * fixed order, lets later files override the shared settings of earlier ones, and collects the
 * routes, whose names must be unique. The home route is looked up last, since any file may hold
 * it. Mistakes in the JSON, duplicate names and an unknown home end in a FormatException.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The table of all routes of the game. Every feature has a file of its own below the folder; together they are one table.
/// </summary>
public sealed class PopupViewsConfigurationAsset
{
    private const string DefaultHome = "Home";

    /// <summary>
    /// An unknown property is an error here, so a misspelled key stops the loading instead of being
    /// ignored.
    /// </summary>
    private static readonly JsonSerializerOptions options = new()
    {
        PropertyNameCaseInsensitive = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        Converters = { new JsonStringEnumConverter() },
    };

    private PopupAssetReferenceSetting? m_Home;

    /// <summary>
    /// Null means that the file doesn't mention the setting, and the value so far stays. That is
    /// why ShowDebugStats is nullable: false has to differ from absent.
    /// </summary>
    private sealed record RouteFile(
        string? Home, string? NavigationBar, string? Hud, string? Tooltip, string? DebugStats, bool? ShowDebugStats, List<Route>? Routes);

    private sealed record Route(
        string Name, string Template, string View, string? ViewModel, bool AllowMultiple, HistoryStackOption History, string[]? Parents);

    public List<PopupAssetReferenceSetting> TemplateAssetReferences { get; } = [];
    public PopupNavigationSettings NavigationSettings { get; } = new();
    public AssetReference<SceneObject> TooltipTemplate { get; set; } = new();
    public bool ShowDebugStats { get; set; } = true;
    public string DebugStats { get; set; } = "PerformanceTrackingCanvas";

    public PopupAssetReferenceSetting? Home
    {
        get
        {
            // Falls back to the default route if none is set or its name is empty. A found route
            // is kept; a failed lookup leaves null and is tried again at the next read.
            if (string.IsNullOrEmpty(m_Home?.Name))
                m_Home = GetRoute(DefaultHome);
            return m_Home;
        }
        set => m_Home = value;
    }

    /// <exception cref="FormatException">Names the file and the mistake.</exception>
    public static PopupViewsConfigurationAsset Load(params string[] folders)
    {
        var table = new PopupViewsConfigurationAsset();
        // Remembers the file of each route name, so that the message about a duplicate can name
        // both places.
        var origins = new Dictionary<string, string>();
        string? home = null;
        // Folders come in the order given, the files within each sorted by ordinal path. The order
        // decides which setting wins: if a.json and b.json in one folder both name a tooltip, that
        // of b.json counts.
        foreach (var file in folders.SelectMany(static x => Directory.EnumerateFiles(x, "*.json", SearchOption.AllDirectories).Order(StringComparer.Ordinal)))
        {
            var part = Read(file);
            home = part.Home ?? home;
            table.NavigationSettings.NavigationBar = part.NavigationBar ?? table.NavigationSettings.NavigationBar;
            table.NavigationSettings.HudTemplate = part.Hud is { } hud ? new(hud) : table.NavigationSettings.HudTemplate;
            table.TooltipTemplate = part.Tooltip is { } tooltip ? new(tooltip) : table.TooltipTemplate;
            table.DebugStats = part.DebugStats ?? table.DebugStats;
            table.ShowDebugStats = part.ShowDebugStats ?? table.ShowDebugStats;
            foreach (var route in part.Routes ?? [])
            {
                if (!origins.TryAdd(route.Name, file))
                    throw new FormatException($"{file}: the route '{route.Name}' stands in {origins[route.Name]} already.");
                table.Add(route, file);
            }
        }
        // No home in the files leaves null, which the Home property resolves later by its default.
        // A home that is named but not in the table is an error at once.
        table.m_Home = home is null ? null : table.GetRoute(home) ?? throw new FormatException($"{folders[0]}: the home route '{home}' is not in the table.");
        return table;
    }

    public static bool IsRouteReplacingHistoryStack(PopupAssetReferenceSetting? route) => route?.History.HistoryStackOption == HistoryStackOption.Replace;

    public static NavigationHistorySettings? GetHistorySettingsOrDefault(PopupAssetReferenceSetting? route) => route?.History;

    /// <summary>
    /// Compares names with their case, and gives null for an unknown one.
    /// </summary>
    public PopupAssetReferenceSetting? GetRoute(string name) => TemplateAssetReferences.Find(x => x.Name == name);

    public PopupAssetReferenceSetting? Find(Predicate<PopupAssetReferenceSetting> predicate) => TemplateAssetReferences.Find(predicate);

    private static RouteFile Read(string file)
    {
        try
        {
            return JsonSerializer.Deserialize<RouteFile>(File.ReadAllText(file), options)!;
        }
        catch (JsonException e)
        {
            // LineNumber counts from 0 and editors from 1, so a mistake in the first line is
            // reported as (1).
            throw new FormatException($"{file}({e.LineNumber + 1}): {e.Message}", e);
        }
    }

    /// <summary>
    /// A route without a view model gets an empty name, which makes ViewModelType ask the view's
    /// class instead.
    /// </summary>
    private void Add(Route route, string file) => TemplateAssetReferences.Add(new()
    {
        Origin = file,
        Name = route.Name,
        Address = route.Template,
        AssetReference = new(route.Template),
        AllowMultiple = route.AllowMultiple,
        ViewTypeName = route.View,
        ViewModelTypeName = route.ViewModel ?? "",
        History = new(route.History, route.Parents ?? []),
    });
}
