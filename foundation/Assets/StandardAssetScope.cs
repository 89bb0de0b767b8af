/*
 * Passes loads and key lookups to a ScopeLookup, and the release of its assets to the catalog
 * service. It can end in two ways: ReleaseAssetScope cancels the running loads first, while
 * Dispose, which Release also reaches, lets them go on. Both then start the service's delayed
 * release, which sets AssetScopeReleased, releases the handles and calls ClearAssetsLookup.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>A scope for services and long-lived components, whose assets are all released together.</summary>
public sealed class StandardAssetScope : IAssetScope, IDisposable
{
    private readonly IAssetCatalogService assetCatalogService;
    private readonly ScopeLookup lookup;

    public StandardAssetScope(IAssetCatalogService assetCatalogService, InjectableInstantiator instantiator)
    {
        (this.assetCatalogService, Instantiator) = (assetCatalogService, instantiator);
        lookup = new(assetCatalogService, this);
    }

    /// <summary>
    /// Set by the service when the delay is over, so it is still false just after Dispose.
    /// </summary>
    public bool AssetScopeReleased { get; set; }
    public int RetainCount { get; private set; }
    public string? DebugName { get; set; }
    public InjectableInstantiator Instantiator { get; }

    public void AddHandlerToScopeLookup(object key, AssetHandle handle) => lookup.Add(key, handle);

    public void RemoveHandlerFromScopeLookup(object key) => lookup.Remove(key);

    public bool TryGetHandler(object key, out AssetHandle handle) => lookup.TryGet(key, out handle);

    public bool TryGetHandler<T>(object key, out AssetHandle<T> handle) where T : class => lookup.TryGet(key, out handle);

    public AssetInScopeStatus GetAssetInScopeStatus(string? key) => lookup.StatusOf(key);

    public AssetInScopeStatus GetAssetInScopeStatus(AssetReference reference) => lookup.StatusOf(reference);

    public AssetInScopeStatus GetAssetInScopeStatus(ResourceLocation location) => lookup.StatusOf(location);

    /// <summary>
    /// Only forgets the keys; the service calls it once the handles are released.
    /// </summary>
    public void ClearAssetsLookup() => lookup.Clear();

    public void Retain() => RetainCount++;

    public void Release()
    {
        // After two Retain calls the first Release leaves 1, and the second reaches 0 and
        // disposes. Without any Retain the count falls to -1, which disposes too.
        if (--RetainCount <= 0)
            Dispose();
    }

    /// <summary>Loads that still run go on, but return null once the scope is released.</summary>
    public void Dispose() => assetCatalogService.ReleaseScopeDelayedAsync(this).Forget();

    public void ReleaseAssetScope()
    {
        // Closed before the delay, so that running loads are cancelled now and later asynchronous
        // loads return null at once, while finished assets stay usable until the delay ends.
        lookup.Close();
        assetCatalogService.ReleaseScopeDelayedAsync(this).Forget();
    }

    public void LoadAssetAsset<T>(string key, Action<AssetHandle<T>>? callback) where T : class => lookup.Load(key, callback);

    public void LoadAssetAsset<T>(AssetReference reference, Action<AssetHandle<T>>? callback) where T : class => lookup.Load(reference, callback);

    public void LoadAssetAsset<T>(ResourceLocation location, Action<AssetHandle<T>>? callback) where T : class => lookup.Load(location, callback);

    public Task<T?> LoadAssetAssetAsync<T>(string key) where T : class => lookup.LoadAsync<T>(key);

    public Task<T?> LoadAssetAssetAsync<T>(AssetReference reference) where T : class => lookup.LoadAsync<T>(reference);

    public Task<T?> LoadAssetAssetAsync<T>(ResourceLocation location) where T : class => lookup.LoadAsync<T>(location);

    public Task<T?> LoadAddressAssetByLocaleAsync<T>(string key, string? localeCode) where T : class => lookup.LoadByLocaleAsync<T>(key, localeCode);

    public Task<object?> LoadAssetByTypeAsync(string key, Type? type) => lookup.LoadByTypeAsync(key, type);

    /// <summary>
    /// Reuses a valid earlier load of the same key text, and returns a default handle for a key
    /// without text.
    /// </summary>
    public AssetHandle<T> LoadAssetOperation<T>(object key) where T : class => lookup.LoadOnce<T>(key);

    public InjectableInstantiationBuilder<T> InstantiatorBuild<T>(T template) where T : EngineObject => Instantiator.Builder(template);

    public void Inject(object instance) => Instantiator.Inject(instance);

    public override string ToString() => $"{nameof(StandardAssetScope)} {DebugName}";
}
