/*
 * Loads the fonts that a language's settings name and wraps each in a FontAssetAdapter, which then
 * owns the load. TextFontFallbackHandler calls the three load methods on the record that
 * FindFontFallback picked. Ready-made fonts pass through LoadAsync, which sets their scale, while
 * font files pass through Make, which has a new font built. A reference that isn't set or doesn't
 * load yields no adapter, and a failed load is released at once.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>The fonts of one language. A language may hold several of these records; only the first counts.</summary>
public sealed record FontFallback
{
    public bool UseScaleForMainStaticFont { get; init; }
    public float ScaleForMainStaticFont { get; init; } = 1;
    public AssetReference MainStaticFont { get; init; } = new();
    public IReadOnlyList<AssetReference> IncludeOtherStaticFontsAsFallbacks { get; init; } = [];

    /// <summary>One scale for each further font; 1 where there is none.</summary>
    public IReadOnlyList<float> IncludeOtherStaticFontsAsFallbacksScales { get; init; } = [];

    /// <summary>A font file to make one more font from while the game runs.</summary>
    public AssetReference RegularTypeface { get; init; } = new();
    public AssetReference BoldTypeface { get; init; } = new();
    public FontAtlasBuildSettings FontAtlasBuildSettings { get; init; } = new();

    /// <summary>Returns the fonts of a language, or those of the default language if it has none.</summary>
    public static FontFallback? FindFontFallback(Locale? selected, Locale? defaultLocale) =>
        selected?.Metadata.OfType<FontFallback>().FirstOrDefault() ?? defaultLocale?.Metadata.OfType<FontFallback>().FirstOrDefault();

    public Task<FontAssetAdapter?> GetOrLoadStaticFallbackAsync(IAssetCatalogService assets, Locale locale) =>
        LoadAsync(assets, locale, MainStaticFont, UseScaleForMainStaticFont ? ScaleForMainStaticFont : 1);

    /// <summary>
    /// The result keeps the order of the references but leaves out fonts that don't load, so it can
    /// be shorter than the list of references.
    /// </summary>
    public async Task<List<FontAssetAdapter>> GetOrLoadOtherStaticFontsAsync(IAssetCatalogService assets, Locale locale)
    {
        var fonts = new List<FontAssetAdapter>();
        for (var i = 0; i < IncludeOtherStaticFontsAsFallbacks.Count; i++)
        {
            // A missing scale reads as 0 and becomes 1: with three fonts and the scales [0.9], the
            // fonts get 0.9, 1 and 1.
            if (await LoadAsync(assets, locale, IncludeOtherStaticFontsAsFallbacks[i],
                IncludeOtherStaticFontsAsFallbacksScales.ElementAtOrDefault(i) is > 0 and var scale ? scale : 1) is { } font)
            {
                fonts.Add(font);
            }
        }
        return fonts;
    }

    /// <summary>Loads both font files at the same time.</summary>
    public async Task<FontAssetAdapter?> GetOrLoadDynamicFontAssetFromTypefaceAsync(IAssetCatalogService assets, Locale locale, TextFontFallbackHandler handler)
    {
        if (!RegularTypeface.IsSet)
            return null;
        var regularLoad = assets.LoadAsset<FontFile>(RegularTypeface);
        var boldLoad = BoldTypeface.IsSet ? assets.LoadAsset<FontFile>(BoldTypeface) : default;
        var regular = Make(await regularLoad.WaitAsync(), regularLoad, isBold: false);
        var bold = Make(await boldLoad.WaitAsync(), boldLoad, isBold: true);
        // A bold font is reachable only through its regular one. Without that, nobody could
        // destroy it later, so it goes here, together with its load.
        if (regular is null)
        {
            bold?.Destroy();
            return null;
        }
        if (bold is not null)
        {
            bold.Asset.Name += "-Bold";
            // The setter enters the bold font in the weights of both fonts. From here on,
            // destroying the regular adapter destroys the bold one too.
            regular.BoldFontAdapter = bold;
        }
        return regular;

        FontAssetAdapter? Make(FontFile? typeface, AssetHandle load, bool isBold)
        {
            if (typeface is not null)
                return FontAssetAdapter.CreateDynamicAssetWithTypeface(typeface, load, this, handler, locale, isBold);
            assets.Release(load);
            return null;
        }
    }

    private static async Task<FontAssetAdapter?> LoadAsync(IAssetCatalogService assets, Locale locale, AssetReference reference, float scale)
    {
        if (!reference.IsSet)
            return null;
        var load = assets.LoadAsset<FontAsset>(reference);
        if (await load.WaitAsync() is not { } font)
        {
            assets.Release(load);
            return null;
        }
        // The scale is set and not multiplied, so loading the same font again with the same
        // settings changes nothing.
        font.FaceInfo = font.FaceInfo with { Scale = scale };
        // The font of each weight has a scale of its own, so bold text would keep its former scale
        // without this loop.
        foreach (var weight in font.Weights)
        {
            if (weight.Regular is { } face)
                face.FaceInfo = face.FaceInfo with { Scale = scale };
        }
        // IsInstantiated stays false, so Destroy releases the load but doesn't dispose the font.
        return new(font) { Locale = locale, OperationHandle = load };
    }
}
