using Nightlore.Engine;

namespace Brindle;

/// <summary>What a scope loaded, by the text of its keys. Every kind of scope holds one.</summary>
public sealed class ScopeLookup(IAssetCatalogService service)
{
    private readonly Dictionary<string, AssetHandle> handles = [];

    public void Add(object key, AssetHandle handle)
    {
        if (service.GetKeyString(key) is { } text)
            handles[text] = handle;
    }

    public void Remove(object key)
    {
        if (service.GetKeyString(key) is { } text)
            handles.Remove(text);
    }

    public bool TryGet(object key, out AssetHandle handle)
    {
        handle = default;
        return service.GetKeyString(key) is { } text && handles.TryGetValue(text, out handle);
    }

    public bool TryGet<T>(object key, out AssetHandle<T> handle) where T : class
    {
        var isKnown = TryGet(key, out var untyped);
        handle = untyped.As<T>();
        return isKnown;
    }

    public AssetInScopeStatus StatusOf(object? key) =>
        key is null || !TryGet(key, out var handle) || !handle.IsValid ? AssetInScopeStatus.NotLoaded
        : handle.IsDone ? AssetInScopeStatus.Loaded
        : AssetInScopeStatus.Loading;

    public void Clear() => handles.Clear();

    /// <summary>At once when the load is done. A load that never began calls nobody.</summary>
    public static void Call<T>(AssetHandle<T> handle, Action<AssetHandle<T>>? callback) where T : class
    {
        if (callback is not null && handle.IsValid)
            handle.WhenDone(callback);
    }

    /// <summary>Only the kinds of asset that screens name by their type.</summary>
    public static async Task<object?> LoadByTypeAsync(IAssetScope scope, string key, Type? type)
    {
        if (type == typeof(SceneObject))
            return await scope.LoadAssetAssetAsync<SceneObject>(key);
        if (type == typeof(Sprite))
            return await scope.LoadAssetAssetAsync<Sprite>(key);
        if (type == typeof(Material))
            return await scope.LoadAssetAssetAsync<Material>(key);
        if (type == typeof(AudioClip))
            return await scope.LoadAssetAssetAsync<AudioClip>(key);
        if (type == typeof(NoiseProfile))
            return await scope.LoadAssetAssetAsync<NoiseProfile>(key);
        if (type == typeof(Actor))
            return await scope.LoadAssetAssetAsync<Actor>(key);
        return type?.IsSubclassOf(typeof(DataAsset)) == true ? await scope.LoadAssetAssetAsync<DataAsset>(key) : null;
    }
}
