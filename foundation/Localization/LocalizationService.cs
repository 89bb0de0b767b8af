using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>Provides texts and languages for the whole game.</summary>
[GameEntryPointInitializeAfter(typeof(IAssetCatalogService))]
public sealed class LocalizationService : IEngineLocalization, IGameEntryPointInitializerAsync, IDisposable
{
    private const string Tag = nameof(LocalizationService);

    private readonly ILogger logger;
    private readonly IDataStoreService? dataStore;
    private readonly Dictionary<(string Table, string Key), LocalizedString> tracked = [];
    private readonly FrameTaskSemaphoreSlim switching = new();
    private Locale? wanted;
    private bool isDisposed;

    public LocalizationService(ILogger logger, IAppSystemService appSystemService, IDataStoreService? dataStore = null)
    {
        _ = appSystemService;
        (this.logger, this.dataStore) = (logger, dataStore);
        EngineLocalization = Host.Current.Part<StringTables>();
    }

    public event Action? OnLocaleChanged;
    public event Func<Locale, Task>? BeforeSetSelectedLocaleAsyncCallback;

    public StringTables EngineLocalization { get; }

    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        logger.Log(Tag, "Localization initializing");
        // The formatter is kept when the game restarts, so its source must use the new service from then on.
        if (EngineLocalization.Formatter.Sources.OfType<IDataStoreLocalizationSource>().FirstOrDefault() is not { } source)
            EngineLocalization.Formatter.AddFirst(source = new BrindleDataStoreSource());
        source.Service = this;
        NumberFormatters.Register(EngineLocalization);

        var locale = EngineLocalization.SelectedLocale;
        EngineLocalization.EntriesOf("UI", locale);
        logger.Log(Tag, $"Current Locale '{locale}'");
        EngineLocalization.SelectedLocaleChanged -= Tell;
        EngineLocalization.SelectedLocaleChanged += Tell;
        logger.Log(Tag, "Localization initialization completed");
        return Task.CompletedTask;
    }

    public string GetSelectedLocaleCode() => EngineLocalization.SelectedLocale.Code;

    public Locale GetSelectedLocale() => EngineLocalization.SelectedLocale;

    public Task<Locale> GetSelectedLocalAsync() => Task.FromResult(GetSelectedLocale());

    public IReadOnlyList<Locale> GetLocales() => EngineLocalization.Locales;

    public Locale? GetLocale(string localeCode) => EngineLocalization.FindLocale(localeCode);

    public void SetSelectedLocale(Locale locale) => SetSelectedLocaleAsync(locale).Forget();

    public void SetSelectedLocaleName(string name)
    {
        if (GetLocale(name) is { } locale)
            SetSelectedLocale(locale);
    }

    /// <summary>
    /// Switches the language, one switch at a time. Of several quick choices, the last one counts. If a handler fails, the old language stays.
    /// </summary>
    public async Task SetSelectedLocaleAsync(Locale locale)
    {
        wanted = locale;
        using var held = await switching.EnterAsync();
        if (wanted != locale || locale == GetSelectedLocale())
            return;
        foreach (var handler in BeforeSetSelectedLocaleAsyncCallback?.GetInvocationList() ?? [])
            await ((Func<Locale, Task>)handler)(locale);
        EngineLocalization.SelectedLocale = locale;
    }

    public string? GetLocalizedString(string? key, string? defaultTable = null, params object?[] args)
    {
        if (!TryGetTableAndEntry(key, out var table, out var entry, defaultTable))
            return null;
        try
        {
            return EngineLocalization.Get(table, entry!, args);
        }
        catch (Exception e)
        {
            logger.LogException(e);
            return key;
        }
    }

    public Task<string?> GetLocalizedFormatAsync(string? key, string? defaultTable = null, params object?[] args) =>
        Task.FromResult(GetLocalizedString(key, defaultTable, args));

    public Task<string> GetAsync(string table, string entry) => Task.FromResult(EngineLocalization.Get(table, entry));

    /// <summary>Returns the unformatted entry of the table, or of the default table when no table is given. Null when there is no such entry.</summary>
    public Task<string?> GetTableEntryAsync(string key, string? tableName) =>
        Task.FromResult(EngineLocalization.EntriesOf(tableName ?? EngineLocalization.DefaultTable, GetSelectedLocale()).GetValueOrDefault(key));

    /// <summary>A key without a table belongs to the given default table, or to that of <see cref="EngineLocalization"/> when none is given.</summary>
    public bool TryGetTableAndEntry(string? key, out string? table, out string? entry, string? defaultTable = null) =>
        bbLocalizationUtility.TryGetTableAndEntry(key, out table, out entry, defaultTable ?? EngineLocalization.DefaultTable);

    /// <summary>True when the selector is the last one in its placeholder.</summary>
    public static bool IsLastSelector(ISelectorInfo selectorInfo) => selectorInfo.SelectorIndex >= (selectorInfo.Placeholder?.GetSelectors().Count ?? 0) - 1;

    public bool TryEvaluateSelector(ISelectorInfo selectorInfo) => dataStore?.TryEvaluateSelector(selectorInfo) ?? false;

    /// <summary>Calls the handler with the text now, and again whenever the text changes.</summary>
    public void RegisterChangeEvent(string tableName, string key, Action<string> handler) => Track(tableName, key).AddListener(handler);

    public void UnregisterChangeEvent(string tableName, string key, object? owner, Action<string> handler) => Track(tableName, key).RemoveListener(handler);

    public void Dispose()
    {
        if (isDisposed)
            return;
        isDisposed = true;
        EngineLocalization.SelectedLocaleChanged -= Tell;
        logger.Log(Tag, "Localization disposed");
    }

    private LocalizedString Track(string table, string key)
    {
        if (table.Length == 0)
            table = EngineLocalization.DefaultTable;
        if (!tracked.TryGetValue((table, key), out var reference))
            tracked.Add((table, key), reference = new(table, key));
        return reference;
    }

    private void Tell(Locale locale)
    {
        logger.LogWarning(Tag, $"LocaleChanged {locale}");
        OnLocaleChanged?.Invoke();
    }
}
