/*
 * Reads one JSON file whose keys are language codes and hangs each entry's settings on the
 * metadata of the matching language. FontFallback.FindFontFallback and
 * SystemFontFallbackSettings.CreateSearcher look for them there, so AttachAsync must finish before
 * either is called. Afterwards, the metadata is the only place that holds the settings.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The fonts that the file LocaleFonts.json contains for each language.</summary>
internal sealed record LocaleFonts(FontFallback? Fonts, SystemFontFallbackSettings? SystemFonts)
{
    private const string Address = nameof(LocaleFonts);
    private static readonly JsonSerializerOptions options = new() { Converters = { new ReferenceConverter() } };

    /// <summary>Adds the fonts to the languages. Does so only once, because languages are kept when the game restarts.</summary>
    public static async Task AttachAsync(IReadOnlyList<Locale> locales, IAssetCatalogService assets)
    {
        if (locales.Any(x => x.Metadata.OfType<FontFallback>().Any()))
            return;
        var (file, load) = await assets.LoadAssetAsync<TextAsset>(Address);
        // Without the file the dictionary is empty, and no language gets fonts.
        var fonts = file is null ? [] : JsonSerializer.Deserialize<Dictionary<string, LocaleFonts>>(file.Text, options)!;
        // The text is parsed by now, and the records don't refer to the asset.
        assets.Release(load);
        foreach (var locale in locales)
        {
            // A language without an entry stays as it is; FindFontFallback then takes the default
            // language's fonts.
            if (!fonts.TryGetValue(locale.Code, out var own))
                continue;
            if (own.Fonts is not null)
                locale.Metadata.Add(own.Fonts);
            if (own.SystemFonts is not null)
                locale.Metadata.Add(own.SystemFonts);
        }
    }

    private sealed class ReferenceConverter : JsonConverter<AssetReference>
    {
        public override AssetReference Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => new(reader.GetString() ?? "");

        public override void Write(Utf8JsonWriter writer, AssetReference value, JsonSerializerOptions options) => writer.WriteStringValue(value.ToString());
    }
}
