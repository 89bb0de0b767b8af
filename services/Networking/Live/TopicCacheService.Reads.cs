using System.Text;
using Duskmere;

namespace Nightlore;

/// <summary>Reads of what the server keeps ready. Nothing under a key is an empty collection; an error is none at all.</summary>
public sealed partial class TopicCacheService
{
    public async Task<List<string>?> FetchList(string key, bool chat, bool compressed) =>
        await FetchItemsAsync("list", LivePaths.List, key, chat) is { } items ? [.. items.Select(x => TextOf(x, compressed))] : null;

    public async Task<List<T>?> FetchList<T>(string key, bool chat, bool compressed) =>
        await FetchItemsAsync("list", LivePaths.List, key, chat) is { } items ? [.. items.Select(x => RecordOf<T>(x, compressed)!)] : null;

    public async Task<HashSet<string>?> FetchSet(string key, bool chat, bool compressed) =>
        await FetchItemsAsync("set", LivePaths.Set, key, chat) is { } items ? [.. items.Select(x => TextOf(x, compressed))] : null;

    public async Task<HashSet<T>?> FetchSet<T>(string key, bool chat, bool compressed) =>
        await FetchItemsAsync("set", LivePaths.Set, key, chat) is { } items ? [.. items.Select(x => RecordOf<T>(x, compressed)!)] : null;

    public Task<Dictionary<string, string>?> FetchDictionary(string key, bool chat, bool compressed) =>
        FetchFieldsAsync(key, chat, x => TextOf(x, compressed));

    public Task<Dictionary<string, T>?> FetchDictionary<T>(string key, bool chat, bool compressed) =>
        FetchFieldsAsync(key, chat, x => RecordOf<T>(x, compressed)!);

    public async Task<T?> FetchObject<T>(string key, bool chat, bool compressed) =>
        await ReadAsync("object", LivePaths.Value, key, chat) is { Value: { } value } ? RecordOf<T>(value, compressed) : default;

    /// <summary>The bytes as they are stored.</summary>
    public async Task<byte[]?> RawGet(string key, bool chat) => (await ReadAsync("raw data", LivePaths.Value, key, chat))?.Value;

    private async Task<List<byte[]>?> FetchItemsAsync(string what, string kind, string key, bool chat) =>
        await ReadAsync(what, kind, key, chat) is { } answer ? answer.Items ?? [] : null;

    private async Task<Dictionary<string, T>?> FetchFieldsAsync<T>(string key, bool chat, Func<byte[], T> convert) =>
        await ReadAsync("dictionary", LivePaths.Dictionary, key, chat) is { } answer
            ? answer.Fields?.ToDictionary(x => x.Key, x => convert(x.Value)) ?? [] : null;

    private async Task<LiveValue?> ReadAsync(string what, string kind, string key, bool chat)
    {
        var open = client ?? throw new InvalidOperationException("The live caches can't be read before the player is logged in.");
        var answer = await open.ReadAsync(chat ? Constants.CHAT_CACHE_NAME : Constants.GAME_CACHE_NAME, kind, key);
        if (answer.Error is not { } error)
            return answer;
        logger.LogError(TopicCache, $"Error fetching {what} {key}: {error}");
        return null;
    }

    private static string TextOf(byte[] bytes, bool compressed) => compressed ? TextCompression.UncompressBytes(bytes) : Encoding.UTF8.GetString(bytes);

    private static T? RecordOf<T>(byte[] bytes, bool compressed) => CommonUtils.Deserialize<T>(TextOf(bytes, compressed));
}
