using Nightlore.Engine;

namespace Brindle;

/// <summary>Loads assets for a scope, and finds them again by the text of their keys. Every kind of scope has one.</summary>
public sealed class ScopeLookup(IAssetCatalogService service, IAssetScope scope)
{
    private readonly Dictionary<string, AssetHandle> handles = [];

    /// <summary>Cancels the loads when the scope closes. Null once it is closed.</summary>
    private CancellationTokenSource? closing = new();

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

    public void Load<T>(string key, Action<AssetHandle<T>>? callback) where T : class => Call(service.LoadAssetScoped<T>(key, scope), callback);

    public void Load<T>(AssetReference reference, Action<AssetHandle<T>>? callback) where T : class =>
        Call(service.LoadAssetScoped<T>(reference, scope), callback);

    public void Load<T>(ResourceLocation location, Action<AssetHandle<T>>? callback) where T : class =>
        Call(service.LoadAssetScoped<T>(location, scope), callback);

    public Task<T?> LoadAsync<T>(string key) where T : class =>
        closing is { } open ? service.LoadAssetScopedAsync<T>(key, scope, open.Token) : Task.FromResult<T?>(null);

    public Task<T?> LoadAsync<T>(AssetReference reference) where T : class =>
        closing is { } open ? service.LoadAssetScopedAsync<T>(reference, scope, open.Token) : Task.FromResult<T?>(null);

    public Task<T?> LoadAsync<T>(ResourceLocation location) where T : class =>
        closing is { } open ? service.LoadAssetScopedAsync<T>(location, scope, open.Token) : Task.FromResult<T?>(null);

    public Task<T?> LoadByLocaleAsync<T>(string key, string? localeCode) where T : class =>
        closing is { } open ? service.LoadAssetByLocaleScopedAsync<T>(key, localeCode, scope, open.Token) : Task.FromResult<T?>(null);

    /// <summary>Loads an asset whose type is known only at run time. Returns null for types that aren't listed here.</summary>
    public async Task<object?> LoadByTypeAsync(string key, Type? type)
    {
        if (type == typeof(SceneObject))
            return await LoadAsync<SceneObject>(key);
        if (type == typeof(Sprite))
            return await LoadAsync<Sprite>(key);
        if (type == typeof(Material))
            return await LoadAsync<Material>(key);
        if (type == typeof(AudioClip))
            return await LoadAsync<AudioClip>(key);
        if (type == typeof(NoiseProfile))
            return await LoadAsync<NoiseProfile>(key);
        if (type == typeof(Actor))
            return await LoadAsync<Actor>(key);
        if (type == typeof(Skeleton))
            return await LoadAsync<Skeleton>(key);
        return type?.IsSubclassOf(typeof(DataAsset)) == true ? await LoadAsync<DataAsset>(key) : null;
    }

    /// <summary>Returns the scope's earlier load of the key, or a new one.</summary>
    public AssetHandle<T> LoadOnce<T>(object key) where T : class
    {
        if (TryGet<T>(key, out var known) && known.IsValid)
            return known;
        return service.GetKeyString(key) is { } text ? service.LoadAssetScoped<T>(text, scope) : default;
    }

    /// <summary>Cancels the loads that still run. Returns false when the scope was closed before.</summary>
    public bool Close()
    {
        if (closing is null)
            return false;
        closing.Cancel();
        closing.Dispose();
        closing = null;
        return true;
    }

    /// <summary>Calls back when the load is done, or at once if it already is. Never calls back for a load that didn't begin.</summary>
    private static void Call<T>(AssetHandle<T> handle, Action<AssetHandle<T>>? callback) where T : class
    {
        if (callback is not null && handle.IsValid)
            handle.WhenDone(callback);
    }
}
