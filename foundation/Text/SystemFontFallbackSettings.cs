using Nightlore.Engine;

namespace Brindle;

/// <summary>Installed fonts that a language may fall back to, and the settings that make them match.</summary>
public sealed record DynamicSystemFontGenerationSettings
{
    public IReadOnlyList<FontName> FontNames { get; init; } = [];
    public FontAtlasBuildSettings AtlasSettings { get; init; } = new();
}

public sealed record SystemFontFallbackSettings
{
    public DynamicSystemFontGenerationSettings DefaultAtlasSettings { get; init; } = new();

    /// <summary>Collects the fonts that the settings of all languages name.</summary>
    public static SystemFontsSearcher CreateSearcher(IEnumerable<Locale> locales)
    {
        var searcher = new SystemFontsSearcher();
        foreach (var locale in locales)
        {
            foreach (var settings in locale.Metadata.OfType<SystemFontFallbackSettings>())
                searcher.AddSearchSetting(locale, settings);
        }
        return searcher;
    }
}
