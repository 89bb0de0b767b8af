/*
 * Finds the variant of an asset address that belongs to a language, and loads it. CandidatesFor
 * lists the names to try in order, and LoadResourceLocationsListByLocaleAsync returns the matches
 * of the first name the library knows. The single lookup takes the first of those, and both loads
 * pass it on to the class's ordinary loading methods.
 */
using Nightlore.Engine;

namespace Brindle;

public sealed partial class AssetCatalogService
{
    /// <summary>The language whose assets are the plain addresses.</summary>
    private const string ResourceLocationFallbackCode = "ja";
    private const string ResourceLocationFallbackCodeIntl = "intl";

    public async Task<ResourceLocation?> LoadResourceLocationByLocaleAsync(string? key, Type assetType, string? localeCode) =>
        (await LoadResourceLocationsListByLocaleAsync(key, assetType, localeCode)).FirstOrDefault();

    public Task<List<ResourceLocation>> LoadResourceLocationsListByLocaleAsync(string? key, Type assetType, string? localeCode)
    {
        // A null code means the selected language, while an empty one is passed on and puts the
        // plain address first.
        foreach (var candidate in CandidatesFor(key, localeCode ?? localization.GetSelectedLocaleCode()))
        {
            var found = library.FindLocations(candidate, assetType);
            if (found.Count > 0)
                return Task.FromResult(found);
        }
        return Task.FromResult(new List<ResourceLocation>());
    }

    public async Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetByLocaleAsync<T>(
        string key, string? localeCode, CancellationToken cancel = default) where T : class
    {
        var location = await LoadResourceLocationByLocaleAsync(key, typeof(T), localeCode);
        if (cancel.IsCancellationRequested)
            return default;
        // An unknown address is loaded too, because the error that follows names it.
        return location is null ? await LoadAssetAsync<T>(key, cancel) : await LoadAssetAsync<T>(location, cancel);
    }

    public async Task<T?> LoadAssetByLocaleScopedAsync<T>(string key, string? localeCode, IAssetScope scope, CancellationToken cancel = default) where T : class
    {
        var location = await LoadResourceLocationByLocaleAsync(key, typeof(T), localeCode);
        if (cancel.IsCancellationRequested)
            return null;

        if (location is null)
        {
            // Loaded only for its error, which names the address.
            LoadAsset<T>(key);
            return null;
        }
        var handle = LoadAsset<T>(location);
        // Added before the wait, so that the scope can already find the running load by the
        // location's primary key.
        scope.AddHandlerToScopeLookup(location, handle);
        return await KeepAsync(handle, [location, key], scope, cancel);
    }

    /// <summary>
    /// For "ui/title.png[logo]" and "en" the order is "title_en.png[logo]", "title_intl.png[logo]",
    /// then the address itself. For "ja" the address comes first, so its variants are tried only
    /// when it is unknown.
    /// </summary>
    private static IEnumerable<string?> CandidatesFor(string? address, string code)
    {
        if (code is "" or ResourceLocationFallbackCode)
            yield return address;
        yield return VariantOf(address, code);
        yield return VariantOf(address, ResourceLocationFallbackCodeIntl);
        yield return address;
    }

    /// <summary>Returns the file's name without its folder, with the language added before the extension.</summary>
    private static string? VariantOf(string? address, string suffix)
    {
        if (address is null)
            return null;
        // Runs from the first bracket to the end, and is set aside so that the suffix lands before
        // the extension.
        var part = address.IndexOf('[') is >= 0 and var at ? address[at..] : "";
        var file = address[..^part.Length];
        return $"{Path.GetFileNameWithoutExtension(file)}_{suffix}{Path.GetExtension(file)}{part}";
    }
}
