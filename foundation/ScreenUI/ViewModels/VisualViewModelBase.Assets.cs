using Nightlore.Engine;

namespace Brindle;

public abstract partial class VisualViewModelBase
{
    private IAssetCatalogService assetCatalogService = null!;
    private ScopeLookup assetScopeLookup = null!;

    public bool AssetScopeReleased { get; set; }

    /// <summary>The callback is also called when the load failed; its handle contains the status.</summary>
    public void LoadAssetAsset<T>(string key, Action<AssetHandle<T>>? callback) where T : class => assetScopeLookup.Load(key, callback);

    public void LoadAssetAsset<T>(AssetReference reference, Action<AssetHandle<T>>? callback) where T : class => assetScopeLookup.Load(reference, callback);

    public void LoadAssetAsset<T>(ResourceLocation location, Action<AssetHandle<T>>? callback) where T : class => assetScopeLookup.Load(location, callback);

    public AssetHandle<T> LoadAssetAssetHandle<T>(string key) where T : class => assetCatalogService.LoadAssetScoped<T>(key, this);

    public Task<T?> LoadAssetAssetAsync<T>(string key) where T : class => assetScopeLookup.LoadAsync<T>(key);

    public Task<T?> LoadAssetAssetAsync<T>(AssetReference reference) where T : class => assetScopeLookup.LoadAsync<T>(reference);

    public Task<T?> LoadAssetAssetAsync<T>(ResourceLocation location) where T : class => assetScopeLookup.LoadAsync<T>(location);

    public Task<T?> LoadAddressAssetByLocaleAsync<T>(string key, string? localeCode) where T : class => assetScopeLookup.LoadByLocaleAsync<T>(key, localeCode);

    public Task<object?> LoadAssetByTypeAsync(string key, Type? type) => assetScopeLookup.LoadByTypeAsync(key, type);

    /// <summary>Loads all assets at the same time. Those that fail are in the dictionary with the value null.</summary>
    public async Task<Dictionary<string, T?>> LoadAssetAssetDictionaryAsync<T>(IEnumerable<string> keys) where T : class
    {
        var loads = keys.Distinct().Select(x => (Key: x, Load: LoadAssetAssetAsync<T>(x))).ToArray();
        var assets = new Dictionary<string, T?>(loads.Length);
        foreach (var (key, load) in loads)
            assets.Add(key, await load);
        return assets;
    }

    public AssetHandle<T> LoadAssetOperation<T>(object key) where T : class => assetScopeLookup.LoadOnce<T>(key);

    public void AddHandlerToScopeLookup(object key, AssetHandle handle) => assetScopeLookup.Add(key, handle);

    public void RemoveHandlerFromScopeLookup(object key) => assetScopeLookup.Remove(key);

    public bool TryGetHandler(object key, out AssetHandle handle) => assetScopeLookup.TryGet(key, out handle);

    public bool TryGetHandler<T>(object key, out AssetHandle<T> handle) where T : class => assetScopeLookup.TryGet(key, out handle);

    public AssetInScopeStatus GetAssetInScopeStatus(string? key) => assetScopeLookup.StatusOf(key);

    public AssetInScopeStatus GetAssetInScopeStatus(AssetReference reference) => assetScopeLookup.StatusOf(reference);

    public AssetInScopeStatus GetAssetInScopeStatus(ResourceLocation location) => assetScopeLookup.StatusOf(location);

    public void ReleaseAsset(string key)
    {
        if (!assetScopeLookup.TryGet(key, out var handle))
            return;
        ReleaseHandle(handle);
        assetScopeLookup.Remove(key);
    }

    public void ReleaseHandle(AssetHandle handle) => assetCatalogService.ReleaseAssetInScope(handle, this);

    public void ReleaseAssetScope()
    {
        if (assetScopeLookup?.Close() == true)
            assetCatalogService.ReleaseScopeDelayedAsync(this).Forget();
    }

    /// <summary>Does nothing, because the scope ends with the view.</summary>
    public void Retain() { }

    public void Release() => ReleaseAssetScope();

    public void ClearAssetsLookup() => assetScopeLookup.Clear();
}
