/*
 * Leads from the names that a script uses to assets, voices and texts, and loads the assets
 * through one shared scope. AddAssetPath records each name under its type and lists new pairings
 * in CollectedAssetInfo; the getters and loaders turn a name into its address and ask the scope
 * for that. A lookup by a name without a path ends in null, false or an error text, and starts no
 * load. The text methods search the tables named in Localizations. The constructor retains the
 * scope and Dispose releases it, so every instance has to be disposed.
 */
using System.Collections;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum AssetInfoInstruction
{
    RunCommand = 0,
    RunLine = 1,
}

/// <summary>An asset that a story needs, or a line of it.</summary>
public readonly record struct AssetInfo(string? Key, string? Address, Type? Type, AssetInfoInstruction Instruction)
{
    public string? LineID { get; init; }
}

/// <summary>A text of one of the story's tables.</summary>
public readonly record struct StoryStringEntry(string Table, string Key);

/// <summary>
/// All that one story needs from outside: its assets by type and name, and its texts. One scope holds it all, and closes with the story.
/// </summary>
public sealed class StoryEventResources : IDisposable
{
    public const string DialogueNodeStart = StoryProgram.StartNode;
    public const string GetOperationError_InvalidAssetType = "Invalid Asset Type";
    public const string GetOperationError_MissingAssetPath = "Missing Asset Path";
    public const string GetOperationError_NotLoaded = "Asset Not Loaded";
    private const string UsualVoicesExtension = ".ogg";

    private bool disposed;

    public StoryEventResources(string address, StoryPresets storyPresets, IAssetScope scope, IEngineLocalization localizationService)
    {
        (Address, StoryPresets, Scope, LocalizationService) = (address, storyPresets, scope, localizationService);
        // Paired with the one Release in Dispose.
        scope.Retain();
    }

    public string Address { get; }
    public IAssetScope Scope { get; }
    public StoryPresets StoryPresets { get; }
    public IEngineLocalization LocalizationService { get; }

    /// <summary>What is loaded before the story starts.</summary>
    public List<AssetInfo> CollectedAssetInfo { get; } = [];
    public Dictionary<string, string> VoicePaths { get; } = [];

    /// <summary>Addresses of voices that are there: they may arrive while the story plays.</summary>
    public HashSet<string> VoiceLocations { get; } = [];

    /// <summary>Names of the string tables, in the order in which they are asked.</summary>
    public List<string> Localizations { get; } = [];
    public string? VoicesPath { get; set; }
    public string? VoicesExtension { get; set; } = UsualVoicesExtension;

    /// <summary>By type, then by the name that the script uses.</summary>
    public Dictionary<Type, Dictionary<string, string>> AssetPaths { get; } = [];
    /// <summary>
    /// Entries may be names or addresses, as SkipPreloadWait tries both.
    /// </summary>
    public Dictionary<Type, HashSet<string>> SkipPreloads { get; } = [];
    public HashSet<string> AttributionEvents { get; } = [];
    public Exception? PreloadingError { get; set; }
    public bool HasLoadException => PreloadingError is not null;

    public void ClearLoadException() => PreloadingError = null;

    public void InitializeVoicesLocation(StoryEventHeaderBase headers)
    {
        // Without the header the project's name serves as the folder, but only for script headers
        // that have a project; otherwise the path becomes null and voices get no folder.
        VoicesPath = headers.GetStringValue(StoryEventHeaderKeys.VoicesPath) ?? (headers as StoryEventScriptHeaders)?.Project?.Name;
        // Passes the present extension as the default, so a story without this header keeps it.
        VoicesExtension = headers.GetStringValue(StoryEventHeaderKeys.VoicesExtension, VoicesExtension);
    }

    /// <param name="results">Takes the asset, whether it is new or not.</param>
    /// <returns>Whether the name leads there only now.</returns>
    public bool AddAssetPath(string key, string address, Type? type, List<AssetInfo>? results = null)
    {
        // Without a type nothing is recorded, and results doesn't get the asset either.
        if (type is null)
            return false;
        if (!AssetPaths.TryGetValue(type, out var paths))
            AssetPaths.Add(type, paths = []);
        var info = new AssetInfo(key, address, type, AssetInfoInstruction.RunCommand);
        results?.Add(info);
        // The same name with the same address changes nothing. With another address the name moves
        // on: after "a" and then "b", the path is "b", while CollectedAssetInfo lists both.
        if (paths.TryGetValue(key, out var known) && known == address)
            return false;
        CollectedAssetInfo.Add(info);
        paths[key] = address;
        return true;
    }

    public bool AddAssetPath<T>(string key, string address, List<AssetInfo>? results = null) => AddAssetPath(key, address, typeof(T), results);

    public void AddVoiceAtNode(string node, string key, string path, List<AssetInfo>? assetsCollected)
    {
        // A voice whose name already leads to this path is left out of VoicePaths here.
        if (AddAssetPath<AudioClip>(key, path, assetsCollected))
            VoicePaths[key] = path;
    }

    /// <summary>The story may start before this asset is there.</summary>
    public void AddAssetSkipPreloadWait<T>(string address)
    {
        if (!SkipPreloads.TryGetValue(typeof(T), out var addresses))
            SkipPreloads.Add(typeof(T), addresses = []);
        addresses.Add(address);
    }

    /// <summary>
    /// Accepts a match on the name itself or on the address it leads to, so either may have been
    /// given to AddAssetSkipPreloadWait.
    /// </summary>
    public bool SkipPreloadWait(string key, Type type) =>
        SkipPreloads.TryGetValue(type, out var addresses) && (addresses.Contains(key) || addresses.Contains(GetAssetPathOrDefault(key, type) ?? ""));

    public bool SkipPreloadWait<T>(string key) => SkipPreloadWait(key, typeof(T));

    public string GetVoiceAssetFullPath(string voiceFile)
    {
        // Behind "@" stands a full address, which gets neither folder nor ending.
        if (voiceFile.StartsWith('@'))
            return voiceFile[1..];
        // With the path "Voices" and the ending ".ogg", "line1" and "line1.ogg" both become
        // "Voices/line1.ogg". A null or empty path adds nothing, not even a slash.
        var folder = string.IsNullOrEmpty(VoicesPath) || VoicesPath.EndsWith('/') ? VoicesPath : VoicesPath + "/";
        var ending = VoicesExtension ?? UsualVoicesExtension;
        return folder + voiceFile + (voiceFile.EndsWith(ending, StringComparison.Ordinal) ? "" : ending);
    }

    /// <summary>The first argument that is a plain word, and that the predicate accepts.</summary>
    public int FindAssetIndexDefault(DialogueCommand command, Predicate<CommandArgs>? predicate = null) =>
        command.FindIndex(x => !x.HasKey && (predicate is null || predicate(x)));

    public bool TryGetAssetPathDefault(DialogueCommand command, int index, Func<string, string?> preset, out string key, out string path)
    {
        (key, path) = ("", "");
        // A negative index, as FindAssetIndexDefault returns when no argument fits, gives false
        // and leaves both texts empty.
        return index >= 0 && TryGetAssetPathByKey(command.ValueAt(index), preset, out key, out path);
    }

    public bool TryGetAssetKeyDefault(DialogueCommand command, int index, Func<string, string?> preset, out string key)
    {
        // Asks only whether a word is there, not whether it leads to an address.
        key = command.ValueAt(index) ?? "";
        return key.Length > 0;
    }

    /// <summary>Returns the address behind "@", or the one that the presets have for the name.</summary>
    public bool TryGetAssetPathByKey(string? commandValue, Func<string, string?> preset, out string assetKey, out string path)
    {
        assetKey = commandValue ?? "";
        // An explicit address goes first, and the preset is asked only for a name that isn't
        // empty. If neither knows it, the path is empty and the result false, but assetKey still
        // holds the word.
        path = StoryPresets.TryGetKeyAsAddress(assetKey, out var address) ? address! : assetKey.Length > 0 ? preset(assetKey) ?? "" : "";
        return path.Length > 0;
    }

    public string? GetAssetPathOrDefault(string key, Type type, string? defaultAddress = null) =>
        AssetPaths.GetValueOrDefault(type)?.GetValueOrDefault(key) ?? defaultAddress;

    public string? GetAssetPathOrDefault<T>(string key) => GetAssetPathOrDefault(key, typeof(T));

    public bool TryGetAsset(string key, Type type, out object? value)
    {
        // Only a finished, successful load counts; one that is still running or has failed looks
        // the same as a missing asset.
        value = TryGetHandle(key, type, out var handle) && handle is { IsDone: true, Status: AssetStatus.Succeeded } ? handle.Result : null;
        return value is not null;
    }

    public bool TryGetAsset<T>(string? key, out T? value) where T : class
    {
        value = !string.IsNullOrEmpty(key) && TryGetAsset(key, typeof(T), out var asset) ? asset as T : null;
        return value is not null;
    }

    public object? GetAssetOrDefault(string key, Type type) => TryGetAsset(key, type, out var value) ? value : null;

    public T? GetAssetOrDefault<T>(string? key) where T : class => TryGetAsset<T>(key, out var value) ? value : null;

    public bool TryGetHandle(string key, Type type, out AssetHandle handle)
    {
        handle = default;
        // Finds only what the scope already has for the address, and starts no load.
        return GetAssetPathOrDefault(key, type) is { } address && Scope.TryGetHandler(address, out handle);
    }

    /// <returns>The load, or why there is none: one of the three messages of this class.</returns>
    public (AssetHandle Handle, string? Error) GetOperationHandle(string key, Type? type)
    {
        // Checked from the type to the path to the load, so the error names the first thing
        // missing. No error means only that a handle exists: it may still be loading, or have
        // failed.
        if (type is null)
            return (default, GetOperationError_InvalidAssetType);
        if (GetAssetPathOrDefault(key, type) is null)
            return (default, GetOperationError_MissingAssetPath);
        return TryGetHandle(key, type, out var handle) ? (handle, null) : (default, GetOperationError_NotLoaded);
    }

    public AssetInfo GetAssetInfo(string key, Type type) => new(key, GetAssetPathOrDefault(key, type), type, AssetInfoInstruction.RunCommand);

    /// <summary>
    /// Without a type or a path this is a finished task with null, so callers can await it either
    /// way.
    /// </summary>
    public Task<object?> LoadAssetAssetByKeyAsync(string key, Type? type) =>
        type is not null && GetAssetPathOrDefault(key, type) is { } address ? Scope.LoadAssetByTypeAsync(address, type) : Task.FromResult<object?>(null);

    public async Task<T?> LoadAssetAssetByKeyAsync<T>(string key) where T : class => await LoadAssetAssetByKeyAsync(key, typeof(T)) as T;

    public IEnumerator LoadAssetAssetByKeyRoutine(string key, Type? type)
    {
        yield return LoadAssetAssetByKeyAsync(key, type);
    }

    public AssetHandle<T> LoadAssetOperationByKeyAsync<T>(string key) where T : class =>
        GetAssetPathOrDefault<T>(key) is { } address ? Scope.LoadAssetOperation<T>(address) : default;

    public async Task<object?> GetOrLoadAssetByKeyAsync(string key, Type? type)
    {
        var (handle, error) = GetOperationHandle(key, type);
        // Uses a load that exists, waiting for it if it still runs. Only "not loaded" starts a new
        // one; without a type or a path a load has no address, so the answer is null.
        return error switch
        {
            null => handle.IsDone ? handle.Result : await handle.Task,
            GetOperationError_NotLoaded => await LoadAssetAssetByKeyAsync(key, type),
            _ => null,
        };
    }

    public async Task<T?> GetOrLoadAssetByKeyAsync<T>(string key) where T : class => await GetOrLoadAssetByKeyAsync(key, typeof(T)) as T;

    public async Task LoadSingleMissingAssetAsync(string key, string address, Type type)
    {
        // A name that no handler has added yet is added here.
        if (GetAssetPathOrDefault(key, type) is null)
            AddAssetPath(key, address, type);
        // Loads from the recorded path, so for a name known before, the address passed in is not
        // used.
        await GetOrLoadAssetByKeyAsync(key, type);
    }

    public IEnumerator LoadSingleMissingAssetRoutine(string key, string address, Type type)
    {
        if (!TryGetAsset(key, type, out _))
            yield return LoadSingleMissingAssetAsync(key, address, type);
    }

    public async Task<List<AssetInfo>> LoadMissingAssetAssetsAsync(IEnumerable<AssetInfo> assetInfos)
    {
        // Copied first, because loading may add to CollectedAssetInfo, and a caller may pass that
        // very list; changing it during the loop would throw.
        var wanted = assetInfos.Where(x => x is { Key: not null, Address: not null, Type: not null }).ToList();
        foreach (var info in wanted)
            await LoadSingleMissingAssetAsync(info.Key!, info.Address!, info.Type!);
        // Lists what was asked for, one load after the other; whether an asset came back is not
        // checked.
        return wanted;
    }

    /// <summary>Takes no frame when everything is loaded.</summary>
    public IEnumerator LoadMissingAssetAssetsRoutine(IEnumerable<AssetInfo> assetInfos, float debugDelay = 0)
    {
        // The copy matters here too, since the routine pauses between assets and the source may
        // grow meanwhile.
        foreach (var info in assetInfos.Where(x => x is { Key: not null, Address: not null, Type: not null }).ToArray())
        {
            if (!TryGetAsset(info.Key!, info.Type!, out _))
                yield return LoadSingleMissingAssetAsync(info.Key!, info.Address!, info.Type!);
        }
        if (debugDelay > 0)
            yield return Pause.Seconds(debugDelay);
    }

    /// <summary>A story without a translation has no table, and shows its own text.</summary>
    public Task LoadLocalizationAsync(string? tableName)
    {
        // Only notes the name, so there is nothing to wait for. Empty names and repeats are passed
        // over, and the order of the first calls becomes the order of search.
        if (!string.IsNullOrEmpty(tableName) && !Localizations.Contains(tableName))
            Localizations.Add(tableName);
        return Task.CompletedTask;
    }

    /// <summary>
    /// Means that the name was noted, not that the table has any entries.
    /// </summary>
    public bool LocalizationTableLoaded(string tableName) => Localizations.Contains(tableName);

    /// <summary>In the player's language.</summary>
    public bool TryGetLocalizedEntry(string key, out StoryStringEntry entry)
    {
        foreach (var table in Localizations)
        {
            // The first table with the key wins; later ones are not asked.
            if (!EntriesOf(table).ContainsKey(key))
                continue;
            entry = new(table, key);
            return true;
        }
        entry = default;
        return false;
    }

    /// <summary>
    /// An entry holds no text, only table and key, so the same entry follows a change of language.
    /// A missing key gives null.
    /// </summary>
    public string? GetLocalizedString(StoryStringEntry entry) => EntriesOf(entry.Table).GetValueOrDefault(entry.Key);

    public string? GetLocalizedEntryPath(string? key)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        if (key.Contains('/'))
            return key;
        // With the tables "A" and "B", a key found only in "B" gives "B/key", and one found in
        // neither gives "A/key", a path without a text behind it. With no tables at all the result
        // is null.
        return TryGetLocalizedEntry(key, out var entry) ? $"{entry.Table}/{entry.Key}" : Localizations is [var first, ..] ? $"{first}/{key}" : null;
    }

    public void Dispose()
    {
        // A second call must not release the scope again, as this object retained it just once.
        if (disposed)
            return;
        disposed = true;
        Scope.Release();
    }

    /// <summary>
    /// Asks for the selected language at each call and keeps nothing.
    /// </summary>
    private IReadOnlyDictionary<string, string> EntriesOf(string table) =>
        LocalizationService.StringDatabase.EntriesOf(table, LocalizationService.GetSelectedLocale());
}
