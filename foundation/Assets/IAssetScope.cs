using Nightlore.Engine;

namespace Brindle;

public enum AssetInScopeStatus
{
    NotLoaded = 0,
    Loading = 1,
    Loaded = 2,
}

public readonly record struct AddressTypePair(string Address, Type AssetType)
{
    public static AddressTypePair Create<T>(string address) => new(address, typeof(T));
}

public readonly record struct AsyncOperationHandleWithKey(AddressTypePair Key, AssetHandle Operation);

/// <summary>
/// An owner of loaded assets, which are released when it closes. A key is an address, a reference or a location.
/// </summary>
public interface IAssetScope
{
    bool AssetScopeReleased { get; set; }
    void LoadAssetAsset<T>(string key, Action<AssetHandle<T>>? callback) where T : class;
    void LoadAssetAsset<T>(AssetReference reference, Action<AssetHandle<T>>? callback) where T : class;
    void LoadAssetAsset<T>(ResourceLocation location, Action<AssetHandle<T>>? callback) where T : class;

    /// <summary>Returns null once the scope is closed, or when the load failed.</summary>
    Task<T?> LoadAssetAssetAsync<T>(string key) where T : class;
    Task<T?> LoadAssetAssetAsync<T>(AssetReference reference) where T : class;
    Task<T?> LoadAssetAssetAsync<T>(ResourceLocation location) where T : class;
    Task<T?> LoadAddressAssetByLocaleAsync<T>(string key, string? localeCode) where T : class;
    Task<object?> LoadAssetByTypeAsync(string key, Type? type);
    void AddHandlerToScopeLookup(object key, AssetHandle handle);
    void RemoveHandlerFromScopeLookup(object key);
    bool TryGetHandler(object key, out AssetHandle handle);
    bool TryGetHandler<T>(object key, out AssetHandle<T> handle) where T : class;
    AssetInScopeStatus GetAssetInScopeStatus(string? key);
    AssetInScopeStatus GetAssetInScopeStatus(AssetReference reference);
    AssetInScopeStatus GetAssetInScopeStatus(ResourceLocation location);

    /// <summary>Cancels the loads that still run, and releases all other assets three seconds later.</summary>
    void ReleaseAssetScope();
    void Retain();
    void Release();
    InjectableInstantiationBuilder<T> InstantiatorBuild<T>(T template) where T : EngineObject;
    void ClearAssetsLookup();
    AssetHandle<T> LoadAssetOperation<T>(object key) where T : class;
    InjectableInstantiator Instantiator { get; }
}
