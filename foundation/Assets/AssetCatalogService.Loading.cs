using Nightlore.Engine;

namespace Brindle;

public sealed partial class AssetCatalogService
{
    public AssetHandle<T> LoadAsset<T>(string? key) where T : class => library.Load<T>(key);

    public AssetHandle<T> LoadAsset<T>(ResourceLocation? location) where T : class => library.Load<T>(location);

    public AssetHandle<T> LoadAsset<T>(AssetReference reference) where T : class => library.Load<T>(reference);

    public AssetHandle<T> LoadAssetScoped<T>(string key, IAssetScope scope) where T : class => LoadScoped<T>(key, scope);

    public AssetHandle<T> LoadAssetScoped<T>(ResourceLocation location, IAssetScope scope) where T : class => LoadScoped<T>(location, scope);

    public AssetHandle<T> LoadAssetScoped<T>(AssetReference reference, IAssetScope scope) where T : class => LoadScoped<T>(reference, scope);

    public Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(string? key, CancellationToken cancel = default) where T : class =>
        WaitWithHandleAsync(LoadAsset<T>(key), cancel);

    public Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(ResourceLocation? location, CancellationToken cancel = default) where T : class =>
        WaitWithHandleAsync(LoadAsset<T>(location), cancel);

    public Task<(T? Asset, AssetHandle<T> Handle)> LoadAssetAsync<T>(AssetReference reference, CancellationToken cancel = default) where T : class =>
        WaitWithHandleAsync(LoadAsset<T>(reference), cancel);

    public Task<T?> LoadAssetScopedAsync<T>(string key, IAssetScope scope, CancellationToken cancel = default) where T : class =>
        LoadScopedAsync<T>(key, scope, cancel);

    public Task<T?> LoadAssetScopedAsync<T>(ResourceLocation location, IAssetScope scope, CancellationToken cancel = default) where T : class =>
        LoadScopedAsync<T>(location, scope, cancel);

    public Task<T?> LoadAssetScopedAsync<T>(AssetReference reference, IAssetScope scope, CancellationToken cancel = default) where T : class =>
        LoadScopedAsync<T>(reference, scope, cancel);

    public AssetHandle<List<ResourceLocation>> LoadResourceLocationsAsync(string key, Type assetType) => library.Done(library.FindLocations(key, assetType));

    public AssetHandle<List<ResourceLocation>> LoadResourceLocationsAsync(IEnumerable<string> keys, MergeMode mode, Type assetType) =>
        library.Done(library.FindLocations(keys, mode, assetType));

    public AssetHandle<SceneObject> InstantiateSceneObjectAsync(
        ResourceLocation location, InstantiationParameters parameters = default, bool trackHandle = true) =>
        library.Instantiate(location.PrimaryKey, parameters);

    public AssetHandle<SceneObject> InstantiateSceneObjectAsync(string key, InstantiationParameters parameters = default, bool trackHandle = true) =>
        library.Instantiate(key, parameters);

    public void ReleaseSceneObjectInstance(AssetHandle handle) => Release(handle);

    public void ReleaseSceneObjectInstance(SceneObject instance) => Release(instance);

    public AssetHandle<SceneInstance> LoadSceneAsync(
        object key, LoadSceneMode mode = LoadSceneMode.Single, bool activateOnLoad = true, int priority = kDefaultLoadScenePriority) =>
        library.LoadScene(GetKeyString(key) ?? "", mode, activateOnLoad);

    public AssetHandle<SceneInstance> UnloadSceneAsync(AssetHandle handle, bool autoReleaseHandle = true)
    {
        if (handle.Result is SceneInstance instance)
            host.Scenes.Unload(instance.Scene);
        if (autoReleaseHandle)
            Release(handle);
        return handle.As<SceneInstance>();
    }

    private AssetHandle<T> Load<T>(object key) where T : class =>
        key is ResourceLocation location ? library.Load<T>(location) : library.Load<T>(GetKeyString(key));

    private AssetHandle<T> LoadScoped<T>(object key, IAssetScope scope) where T : class
    {
        var handle = Load<T>(key);
        if (scope.AssetScopeReleased)
        {
            // A closed scope would never release the load.
            Release(handle);
            return default;
        }
        GetOperationsForScope(scope).Add(handle);
        scope.AddHandlerToScopeLookup(key, handle);
        return handle;
    }

    /// <summary>
    /// Shares a load that already runs in the scope; it belongs to the caller that started it. If that caller has released it
    /// meanwhile, or the asset has another type, a new load starts.
    /// </summary>
    private async Task<T?> LoadScopedAsync<T>(object key, IAssetScope scope, CancellationToken cancel) where T : class
    {
        if (scope.TryGetHandler<T>(key, out var running) && running.IsValid)
        {
            var shared = await running.WaitAsync();
            if (scope.AssetScopeReleased || cancel.IsCancellationRequested)
                return null;
            var isKept = loadedAssets.TryGetValue(scope, out var kept) && kept.Contains(running);
            if (isKept && (shared is not null || running.Status == AssetStatus.Failed))
                return shared;
        }

        var handle = Load<T>(key);
        scope.AddHandlerToScopeLookup(key, handle);
        return await KeepAsync(handle, [key], scope, cancel);
    }

    /// <summary>Waits for a scoped load and records it, or releases it when the load was cancelled or the scope has closed.</summary>
    private async Task<T?> KeepAsync<T>(AssetHandle<T> handle, object[] keys, IAssetScope scope, CancellationToken cancel) where T : class
    {
        var asset = await handle.WaitAsync();
        if (cancel.IsCancellationRequested || scope.AssetScopeReleased)
        {
            foreach (var key in keys)
                scope.RemoveHandlerFromScopeLookup(key);
            Release(handle);
            return null;
        }

        GetOperationsForScope(scope).Add(handle);
        foreach (var key in keys)
            scope.AddHandlerToScopeLookup(key, handle);
        return asset;
    }

    private async Task<(T? Asset, AssetHandle<T> Handle)> WaitWithHandleAsync<T>(AssetHandle<T> handle, CancellationToken cancel) where T : class
    {
        var asset = await handle.WaitAsync();
        if (!cancel.IsCancellationRequested)
            return (asset, handle);
        Release(handle);
        return (null, handle);
    }
}

public static class AssetServiceExtensions
{
    /// <summary>Returns the reference's own load when it is done, else starts a new one.</summary>
    public static AssetHandle<T> LoadOrGetAsync<T>(this AssetReference<T> reference) where T : class =>
        reference.Operation is { IsValid: true, IsDone: true } done ? done.As<T>() : reference.LoadAssetAsync();
}
