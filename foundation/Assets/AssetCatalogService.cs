/*
 * Keeps two separate records: which handles each scope has loaded, and which scene object owns
 * each scope. GetOperationsForScope opens a scope's list of handles, and ReleaseScope,
 * ReleaseAssetInScope and TakeLoadedAssets take handles out again. AddScope, GetScope and
 * DestroyScope touch only the owners, so unregistering a scope releases no assets, and releasing
 * it leaves it registered. The asset library does the actual releasing. At startup a stored
 * preference can ask for one refresh of the catalog.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Loads assets by address and keeps track of their scopes, so that closing a scope releases all of its assets.
/// </summary>
public sealed partial class AssetCatalogService : IAssetCatalogService, IAssetCatalogSceneService, IGameEntryPointInitializerAsync
{
    public const string UpdateCatalogPreferenceKey = "UpdateCatalog";
    private const int kDefaultLoadScenePriority = 100;
    private const double ReleaseDelay = 3;
    private const string Tag = nameof(AssetCatalogService);

    private readonly Dictionary<IAssetScope, List<AssetHandle>> loadedAssets = [];
    /// <summary>
    /// Kept in order of registration, which decides GetScope's answer when owners are nested.
    /// </summary>
    private readonly List<(IAssetScope Scope, SceneObject Owner)> scopes = [];
    private readonly ILogger logger;
    private readonly ILocalization localization;
    private readonly ILifetimeScope lifetimeScope;
    private readonly AssetLibrary library;
    private readonly Host host;

    public AssetCatalogService(ILogger logger, ILocalization localization, ILifetimeScope lifetimeScope)
    {
        (this.logger, this.localization, this.lifetimeScope) = (logger, localization, lifetimeScope);
        host = Host.Current;
        library = host.Part<AssetLibrary>();
    }

    /// <summary>The scoped loads that haven't been released yet.</summary>
    public IReadOnlyDictionary<IAssetScope, List<AssetHandle>> LoadedAssets => loadedAssets;

    public int DefaultLoadScenePriority => kDefaultLoadScenePriority;

    public void Release(AssetHandle handle) => library.Release(handle);

    public void Release<T>(AssetHandle<T> handle) where T : class => library.Release(handle);

    public void Release<T>(T asset) where T : class => library.ReleaseAsset(asset);

    public void ReleaseOperationsSafely(IEnumerable<AssetHandle> handles)
    {
        foreach (var handle in handles)
            Release(handle);
    }

    public void ReleaseOperationsSafely<T>(IEnumerable<AssetHandle<T>> handles) where T : class
    {
        foreach (var handle in handles)
            Release(handle);
    }

    /// <summary>Hands over everything that scopes have loaded: the caller releases it, and scopes that close later don't.</summary>
    public List<AssetHandle> TakeLoadedAssets()
    {
        // Copied before the dictionary is cleared, without the handles that are no longer valid. A
        // later ReleaseScope then finds none of them, but still marks the scope and clears its
        // lookup.
        List<AssetHandle> handles = [.. loadedAssets.Values.SelectMany(static x => x).Where(static x => x.IsValid)];
        loadedAssets.Clear();
        return handles;
    }

    public T CreateScope<T>() where T : IAssetScope => lifetimeScope.Resolve<T>();

    public void AddScope(IAssetScope scope, SceneObject owner)
    {
        if (scopes.Exists(x => ReferenceEquals(x.Scope, scope) && ReferenceEquals(x.Owner, owner)))
            logger.Log(Tag, $"Scope {scope} already added");
        else
            scopes.Add((scope, owner));
    }

    public IAssetScope? GetScope(SceneObject? item)
    {
        if (item == null)
            return null;
        // Entries without an owner go first, because the loop reads each owner's transform.
        scopes.RemoveAll(static x => x.Owner == null);
        foreach (var (scope, owner) in scopes)
        {
            if (item.Transform.IsChildOf(owner.Transform))
                return scope;
        }
        return null;
    }

    public void DestroyScope(IAssetScope scope) => scopes.RemoveAll(x => x.Owner == null || ReferenceEquals(x.Scope, scope));

    public void ReleaseScope(IAssetScope scope)
    {
        scope.AssetScopeReleased = true;
        // Taking the list out of the dictionary first means that a repeated call finds only
        // handles loaded since.
        if (loadedAssets.Remove(scope, out var handles))
            ReleaseOperationsSafely(handles);
        scope.ClearAssetsLookup();
    }

    public async Task ReleaseScopeDelayedAsync(IAssetScope scope)
    {
        await Wait.Seconds(ReleaseDelay);
        ReleaseScope(scope);
    }

    public void ReleaseAssetInScope(AssetHandle handle, IAssetScope scope)
    {
        // Releases only a handle that the scope's list still holds, so one that ReleaseScope has
        // already dealt with is left alone. The scope's own lookup isn't changed here.
        if (loadedAssets.TryGetValue(scope, out var handles) && handles.Remove(handle))
            Release(handle);
    }

    /// <summary>
    /// A location and a string equal to its primary key give the same text, so a scope's lookup
    /// finds one load by either. Null means the key has no text, and the lookup then stores and
    /// finds nothing.
    /// </summary>
    public string? GetKeyString(object? key) => key switch
    {
        string text => text,
        AssetReference reference => reference.RuntimeKey as string,
        ResourceLocation location => location.PrimaryKey,
        _ => null,
    };

    /// <summary>Looks for new files if the preference <see cref="UpdateCatalogPreferenceKey"/> is set; otherwise there is nothing to do.</summary>
    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        logger.Log(Tag, "Asset catalog initializing");
        logger.Log(Tag, "Asset catalog initialization completed");
        var preferences = host.Part<Preferences>();
        // Only the presence of the key counts; its value isn't read.
        if (!preferences.HasKey(UpdateCatalogPreferenceKey))
            return Task.CompletedTask;

        logger.Log(Tag, "Checking for catalog updates");
        var hasUpdates = library.FindUpdates().Count > 0;
        logger.Log(Tag, hasUpdates ? "Catalog updates found" : "No catalog updates found");
        if (hasUpdates)
        {
            library.Refresh();
            logger.Log(Tag, "Catalogs updated");
        }
        // Deleted only now, so that a failed update is tried again at the next start.
        preferences.DeleteKey(UpdateCatalogPreferenceKey);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Returns the live list, creating it if needed, so a handle added to it is released with the
    /// scope. ReleaseScope detaches the list, so one fetched earlier must not be filled afterwards.
    /// </summary>
    internal List<AssetHandle> GetOperationsForScope(IAssetScope scope)
    {
        if (!loadedAssets.TryGetValue(scope, out var handles))
            loadedAssets.Add(scope, handles = []);
        return handles;
    }
}
