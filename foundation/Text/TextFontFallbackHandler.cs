using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Keeps the fonts of the current language and writes them into the list that every text searches for characters
/// which its own font lacks. Fonts of the former language stay in it until the switch is complete.
/// </summary>
public sealed class TextFontFallbackHandler(IAssetCatalogService assets, ITextService textService, ILogger logger) : IDisposable
{
    private const string Tag = nameof(TextService);

    private readonly FontLibrary fonts = Host.Current.Part<FontLibrary>();
    private readonly FontAssetAdapter defaultFont = new(textService.OriginalDefaultFontAsset);
    private Locale? staticLocale;

    public event Action? OnFallbackChanged;

    /// <summary>The language's main font, or the default font for a language without fonts of its own.</summary>
    public FontAssetAdapter? StaticReference { get; private set; }
    public List<FontAssetAdapter> StaticFallbacks { get; } = [];

    /// <summary>Fonts made from font files while the game runs.</summary>
    public List<FontAssetAdapter> DynamicFonts { get; } = [];

    /// <summary>Fonts made from fonts that are installed on this machine; they stay until the end.</summary>
    public List<FontAssetAdapter> SystemFonts { get; } = [];

    /// <summary>Fonts that were replaced by newer ones, but are still needed by texts on the screen.</summary>
    public List<FontAssetAdapter> MarkedFontAssetsForRelease { get; } = [];

    public bool ContainsDynamicFontForLocale(Locale locale) => DynamicFonts.Exists(x => x.Locale == locale) || SystemFonts.Exists(x => x.Locale == locale);

    public async Task GenerateStaticFallbacksAsync(FontFallback? settings, Locale locale)
    {
        logger.Log(Tag, $"Start generating static fonts for {locale}");
        // Compares the languages and not the fonts, because several languages may use the default font.
        if (StaticReference is not null && staticLocale == locale)
        {
            logger.Log(Tag, " - Locale is the same as before so bailing static font generation");
            return;
        }

        if (settings is null)
            logger.Log(Tag, $"Using default font asset {defaultFont} for locale {locale}");
        var reference = settings is null ? defaultFont : await settings.GetOrLoadStaticFallbackAsync(assets, locale);
        var others = settings is null ? [] : await settings.GetOrLoadOtherStaticFontsAsync(assets, locale);

        if (StaticReference is not null && StaticReference != reference)
            MarkedFontAssetsForRelease.Add(StaticReference);
        MoveToRelease(StaticFallbacks);
        (StaticReference, staticLocale) = (reference, locale);
        StaticFallbacks.AddRange(others);
    }

    public async Task GenerateDynamicFallbacksAsync(FontFallback? settings, Locale locale)
    {
        logger.Log(Tag, $"Start generating dynamic fonts from typefaces for {locale}");
        var made = settings is null ? null : await settings.GetOrLoadDynamicFontAssetFromTypefaceAsync(assets, locale, this);
        MoveToRelease(DynamicFonts);
        if (made is not null)
            DynamicFonts.Add(made);
    }

    public void GenerateSystemFallbacks(FontName name, DynamicSystemFontGenerationSettings settings, Locale? locale)
    {
        if (SystemFonts.Exists(x => x.FontName == name && !x.Asset.IsDestroyed))
            return;
        if (FontAssetAdapter.CreateSystemFont(name, settings.AtlasSettings, locale) is { } font)
        {
            SystemFonts.Add(font);
            logger.Log(nameof(TextFontFallbackHandler), $"Generating System Font Asset Fallback: {font}");
        }
        else
        {
            logger.LogError(nameof(TextFontFallbackHandler), $"{name} Failed to create dynamic system font asset!");
        }
    }

    /// <summary>Lists each font once, at its first place. The default font is left out, because it is no fallback for itself.</summary>
    public void UpdateAllFallbacks()
    {
        IEnumerable<FontAssetAdapter> all = [.. MarkedFontAssetsForRelease, .. StaticReference is null ? [] : new[] { StaticReference },
            .. StaticFallbacks, .. DynamicFonts, .. SystemFonts];
        fonts.Fallbacks.Replace([.. all.Select(x => x.Asset).Where(x => !x.IsDestroyed && x.Name != defaultFont.Asset.Name).Distinct()]);
        logger.Log(Tag, string.Join(",", fonts.Fallbacks.Select(x => x.FamilyName)));
    }

    public void ReleaseUnusedFontAssets() => DestroyAll(MarkedFontAssetsForRelease);

    public void NotifyFallbackChangedEvent() => OnFallbackChanged?.Invoke();

    public void Dispose()
    {
        ReleaseUnusedFontAssets();
        StaticReference?.Destroy();
        StaticReference = null;
        DestroyAll(DynamicFonts);
        DestroyAll(SystemFonts);
        DestroyAll(StaticFallbacks);
        fonts.Fallbacks.Replace([]);
    }

    private void MoveToRelease(List<FontAssetAdapter> group)
    {
        MarkedFontAssetsForRelease.AddRange(group);
        group.Clear();
    }

    private static void DestroyAll(List<FontAssetAdapter> group)
    {
        group.ForEach(x => x.Destroy());
        group.Clear();
    }
}
