using Nightlore.Engine;

namespace Brindle;

/// <summary>Loads assets by address. A handle that no scope owns must be released by the caller.</summary>
public interface IAssetCatalogService
{
    AssetHandle<T> LoadAsset<T>(string? key) where T : class;
    AssetHandle<T> LoadAsset<T>(ResourceLocation? location) where T : class;
    AssetHandle<T> LoadAsset<T>(AssetReference reference) where T : class;
    AssetHandle<T> LoadAssetScoped<T>(string key, IAssetScope scope) where T : class;
    AssetHandle<T> LoadAssetScoped<T>(ResourceLocation location, IAssetScope scope) where T : class;
    AssetHandle<T> LoadAssetScoped<T>(AssetReference reference, IAssetScope scope) where T : class;
    Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(string? key, CancellationToken cancel = default) where T : class;
    Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(ResourceLocation? location, CancellationToken cancel = default) where T : class;
    Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(AssetReference reference, CancellationToken cancel = default) where T : class;
    Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetByLocaleAsync<T>(string key, string? localeCode, CancellationToken cancel = default) where T : class;
    Task<T?> LoadAssetScopedAsync<T>(string key, IAssetScope scope, CancellationToken cancel = default) where T : class;
    Task<T?> LoadAssetScopedAsync<T>(ResourceLocation location, IAssetScope scope, CancellationToken cancel = default) where T : class;
    Task<T?> LoadAssetScopedAsync<T>(AssetReference reference, IAssetScope scope, CancellationToken cancel = default) where T : class;
    Task<T?> LoadAssetByLocaleScopedAsync<T>(string key, string? localeCode, IAssetScope scope, CancellationToken cancel = default) where T : class;
    void Release(AssetHandle handle);
    void Release<T>(AssetHandle<T> handle) where T : class;
    void Release<T>(T asset) where T : class;
    void ReleaseScope(IAssetScope scope);

    /// <summary>Releases the scope after three seconds of game time, because screens that still fade out need their pictures.</summary>
    Task ReleaseScopeDelayedAsync(IAssetScope scope);
    void ReleaseOperationsSafely(IEnumerable<AssetHandle> handles);
    void ReleaseOperationsSafely<T>(IEnumerable<AssetHandle<T>> handles) where T : class;
    AssetHandle<List<ResourceLocation>> LoadResourceLocationsAsync(string key, Type assetType);
    AssetHandle<List<ResourceLocation>> LoadResourceLocationsAsync(IEnumerable<string> keys, MergeMode mode, Type assetType);
    AssetHandle<SceneObject> InstantiateSceneObjectAsync(ResourceLocation location, InstantiationParameters parameters = default, bool trackHandle = true);
    AssetHandle<SceneObject> InstantiateSceneObjectAsync(string key, InstantiationParameters parameters = default, bool trackHandle = true);

    /// <summary>Finds the variant of an address for a language: its own, then the international one, then the plain address.</summary>
    Task<ResourceLocation?> LoadResourceLocationByLocaleAsync(string? key, Type assetType, string? localeCode);

    /// <summary>Creates a scope with its dependencies, from the game's root container.</summary>
    T CreateScope<T>() where T : IAssetScope;
    void AddScope(IAssetScope scope, SceneObject owner);

    /// <summary>Returns the scope of the first registered owner that is the object or an ancestor of it.</summary>
    IAssetScope? GetScope(SceneObject? item);
    void DestroyScope(IAssetScope scope);
    Task<List<ResourceLocation>> LoadResourceLocationsListByLocaleAsync(string? key, Type assetType, string? localeCode);
    void ReleaseAssetInScope(AssetHandle handle, IAssetScope scope);
    string? GetKeyString(object? key);
}

/// <summary>Scenes by address.</summary>
public interface IAssetCatalogSceneService
{
    int DefaultLoadScenePriority { get; }
    AssetHandle<SceneInstance> LoadSceneAsync(object key, LoadSceneMode mode = LoadSceneMode.Single, bool activateOnLoad = true, int priority = 100);
    AssetHandle<SceneInstance> UnloadSceneAsync(AssetHandle handle, bool autoReleaseHandle = true);
}
