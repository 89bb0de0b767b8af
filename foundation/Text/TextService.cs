/*
 * Connects the game's language switch with TextFontFallbackHandler, which holds the fonts. The
 * callback before a switch loads the new language's fonts and lists them along with the old ones,
 * so texts on the screen keep their characters. The event after the switch releases the old fonts
 * and writes the list again. InitializeOnEntryAsync must run first, because it creates the handler
 * that both of them use, and it sends the first language through the same callback.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Provides the fonts of each language: new ones are loaded before a switch, and old ones are released after it.</summary>
[GameEntryPointInitializeAfter(typeof(IEngineLocalization))]
public sealed class TextService(IEngineLocalization localization, IAppSystemService appSystemService, IAssetCatalogService assets, ILogger logger)
    : ITextService, IGameEntryPointInitializerAsync, IDisposable
{
    private const string Tag = nameof(TextService);
    private const string DefaultLocale = "en";

    private readonly FontLibrary fonts = Host.Current.Part<FontLibrary>();
    private bool isDisposed;

    public event Action? OnFallbacksChanged;

    /// <summary>
    /// If true, installed fonts and the fonts of all languages are prepared too. Without this, texts find installed fonts only as a last resort.
    /// </summary>
    public bool EnableSystemAndDynamicFallbacksAtStartup { get; set; }
    public bool Initialized { get; private set; }
    public IEnumerable<string> SystemFontNames => appSystemService.GetSystemFontNames();
    public FontAsset OriginalDefaultFontAsset { get; private set; } = null!;
    public TextFontFallbackHandler? FontFallbackHandler { get; private set; }

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        // Must be set before the handler is created, because the handler wraps this font in its
        // constructor.
        OriginalDefaultFontAsset = fonts.Default;
        await LocaleFonts.AttachAsync(localization.GetLocales(), assets);
        localization.OnLocaleChanged += Localization_OnLocaleChanged;
        localization.BeforeSetSelectedLocaleAsyncCallback += Localization_BeforeSetSelectedLocaleAsyncCallback;
        FontFallbackHandler = new(assets, this, logger);

        if (EnableSystemAndDynamicFallbacksAtStartup)
        {
            if (appSystemService.SupportsSystemFonts)
                GenerateSystemFallbacks(FontFallbackHandler);
            await GenerateDynamicFontsAsync(localization.GetLocales());
        }
        // No switch happens at the start, so the callback is called directly to load the first
        // language's fonts.
        await Localization_BeforeSetSelectedLocaleAsyncCallback(localization.GetSelectedLocale());
        Initialized = true;
    }

    /// <summary>Makes fonts for all other languages that have none yet.</summary>
    public async Task GenerateDynamicFontsAllOtherLocales()
    {
        await GenerateDynamicFontsAsync(localization.GetLocales().Where(x => x != localization.GetSelectedLocale()));
        UpdateFallbacks();
    }

    /// <summary>
    /// Adds neither the main font nor fonts that wait for their release. Before initialization
    /// there is no handler, and the list stays unchanged.
    /// </summary>
    public void AddFontsToFallbacksList(IList<FontAsset> list)
    {
        if (FontFallbackHandler is not { } handler)
            return;
        foreach (var font in handler.StaticFallbacks.Concat(handler.DynamicFonts).Concat(handler.SystemFonts))
            list.Add(font.Asset);
    }

    public void Dispose()
    {
        if (isDisposed)
            return;
        // The handlers are detached first, so that a later change of language doesn't reach fonts
        // that are already destroyed.
        isDisposed = true;
        localization.OnLocaleChanged -= Localization_OnLocaleChanged;
        localization.BeforeSetSelectedLocaleAsyncCallback -= Localization_BeforeSetSelectedLocaleAsyncCallback;
        FontFallbackHandler?.Dispose();
    }

    /// <summary>
    /// Null if neither this language nor the default one has fonts; the handler then uses the
    /// game's default font.
    /// </summary>
    private FontFallback? FontsOf(Locale locale) => FontFallback.FindFontFallback(locale, localization.GetLocale(DefaultLocale));

    private void GenerateSystemFallbacks(TextFontFallbackHandler handler)
    {
        var searcher = SystemFontFallbackSettings.CreateSearcher(localization.GetLocales());
        var found = searcher.Visit(SystemFontNames);
        logger.Log(Tag, $"Found {found.Count} system fonts that matches our desired font names in the metadata");
        if (found.Count > 0)
            logger.Log(Tag, "Start generating system fallback fonts");
        foreach (var name in found)
        {
            // Both lookups succeed, because Visit returns only names that the searcher itself
            // holds. That is why the settings can't be null below.
            searcher.TryGetLocale(name, out var locale);
            searcher.TryGetSettings(name, out var settings);
            handler.GenerateSystemFallbacks(name, settings!, locale);
        }
    }

    private async Task GenerateDynamicFontsAsync(IEnumerable<Locale> locales)
    {
        foreach (var locale in locales)
        {
            // An installed font that belongs to the language counts here as well as one made from
            // a font file.
            if (FontFallbackHandler!.ContainsDynamicFontForLocale(locale))
                continue;
            logger.Log(Tag, $"Start generating dynamic fallback fonts for {locale.Name}");
            await FontFallbackHandler.GenerateDynamicFallbacksAsync(FontsOf(locale), locale);
        }
    }

    private async Task Localization_BeforeSetSelectedLocaleAsyncCallback(Locale locale)
    {
        // The order matters: a font made from a file may copy its measures from the main or
        // further fonts, which the first call puts in place.
        await FontFallbackHandler!.GenerateStaticFallbacksAsync(FontsOf(locale), locale);
        await FontFallbackHandler.GenerateDynamicFallbacksAsync(FontsOf(locale), locale);
        UpdateFallbacks();
    }

    private void Localization_OnLocaleChanged()
    {
        // Releasing comes first, because UpdateAllFallbacks then builds the list without the
        // released fonts.
        FontFallbackHandler!.ReleaseUnusedFontAssets();
        UpdateFallbacks();
    }

    /// <summary>
    /// Writes the list before it raises the two events, the handler's and this service's, so that
    /// listeners already find the new fonts.
    /// </summary>
    private void UpdateFallbacks()
    {
        FontFallbackHandler!.UpdateAllFallbacks();
        FontFallbackHandler.NotifyFallbackChangedEvent();
        logger.Log(Tag, "Fallbacks changed event");
        logger.Log(Tag, $"Default Font: {fonts.Default.Name}");
        logger.Log(Tag, $"Fallbacks: {string.Join(",", fonts.Fallbacks)}");
        OnFallbacksChanged?.Invoke();
    }
}
