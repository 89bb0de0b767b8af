using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Connects the war screens with the server: sends orders, fetches what screens need, and passes on what happens. It also knows when wars are open
/// and who takes part in the wars between shards.
/// </summary>
[GameService]
public sealed partial class WarService : ITopicCacheListener, IDisposable
{
    private const string GlobalWarCacheUpdateStreamKey = CacheAndStreamConstants.PUBLIC_PREFIX + CacheAndStreamConstants.GLOBAL_STREAM;

    private readonly INetworkService networkService;
    private readonly TopicCacheService topicCacheService;
    private readonly PlayerProfile player;
    private readonly PlayerSave playerSave;
    private readonly HouseMembership house;
    private readonly ClusterService clusterService;
    private readonly ShardService shardService;
    private readonly JsonInvalidationService jsonInvalidationService;
    private readonly ITimeService timeService;
    private readonly IncidentalService incidentals;
    private readonly ILogger logger;
    private readonly DiffPatchChangesBuilder changesBuilder = new();
    private readonly Dictionary<string, List<IWarListener>> listeners = [];
    private readonly Dictionary<int, WeakReference<WarViewModel>> warViewModels = [];
    private int commandIndex = 1;
    private int uniqueWarViewModelId;
    private bool wasNight;

    public WarService(
        INetworkService networkService, TopicCacheService topicCacheService, PlayerProfile player,
        PlayerSave save, HouseMembership house, ClusterService clusterService, ShardService shardService,
        JsonInvalidationService jsonInvalidationService, ITimeService timeService, IncidentalService incidentals, ILogger logger)
    {
        (this.networkService, this.topicCacheService, this.player, this.playerSave, this.house) = (networkService, topicCacheService, player, save, house);
        (this.clusterService, this.shardService, this.jsonInvalidationService, this.timeService, this.incidentals, this.logger) = (clusterService, shardService,
            jsonInvalidationService, timeService, incidentals, logger);
        topicCacheService.RegisterTopicListener(GlobalWarCacheUpdateStreamKey, this);
        incidentals.RegisterListener(NoticeDawn);
    }

    /// <summary>Raised when a war's names, teams and scores have arrived. An open war screen fetches them after each change.</summary>
    public event Action<string, WarCachedDataClient>? CacheCame;

    public void Dispose()
    {
        incidentals.UnregisterListener(NoticeDawn);
        foreach (var topic in listeners.Keys)
            topicCacheService.UnsubscribeFromTopic(topic);
        topicCacheService.UnregisterTopicListener(GlobalWarCacheUpdateStreamKey, this);
    }

    /// <summary>Sends an order. The player is shown a failure, and the caller gets it, too.</summary>
    public Task<WarCommandResponse?> DoCommandAsync(string instance, WarCommandRequest command) => Prepare(instance, command).FetchAsync<WarCommandResponse>();

    /// <summary>Fetches the letters with which castles pay when the fights end: a game left open overnight has sent no request that would bring them.</summary>
    public void FetchPay() => networkService.Do<SyncRequest>().ResponseHandling(ResponseHandling.None).FetchAsync<SyncResponse>().Forget();

    /// <returns>Null when the server gave no answer.</returns>
    public Task<WarCommandResponse?> GetClusterWarListAsync(ResponseHandling handling = ResponseHandling.ShowError) =>
        Prepare(ShardInstance, new() { GetClusterWars = true }).ResponseHandling(handling).FetchForPageAsync<WarCommandResponse>();

    /// <returns>Null when the server gave no answer.</returns>
    public async Task<(WarCachedDataClient Cached, WarClientCosmetics Cosmetics)?> GetWarCacheAsync(
        string instance, ResponseHandling handling = ResponseHandling.ShowError)
    {
        var response = await networkService.Do(new WarCacheRequest { Instance = instance })
            .ResponseHandling(handling)
            .NetworkPathType(NetworkPathType.Cache)
            .WithRequestHeaders(new() { [WarCacheRequest.InstanceHeader] = instance })
            .WithHttpMethod("GET")
            .FetchForPageAsync<WarCacheResponse>();
        if (response is not { CachedDataCompressed: { } cached, CosmeticsCompressed: { } cosmetics })
            return null;
        var data = CommonUtils.DeserializeBinary<WarCachedDataClient>(cached)!;
        CacheCame?.Invoke(instance, data);
        return (data, CommonUtils.DeserializeBinary<WarClientCosmetics>(cosmetics)!);
    }

    public async Task<JsonNode?> GetFullWarStateTreeAsync(string instance) =>
        await topicCacheService.RawGet(CacheAndStreamConstants.GuildWarStateKey(instance), chat: false) is { } bytes ? UncompressBytesToTree(bytes) : null;

    /// <summary>Applies a difference to the state and logs which parts it changed.</summary>
    public JsonNode FollowWar(string instance, JsonNode? state, JsonNode difference)
    {
        logger.Log($"War {instance}: {string.Join(", ", changesBuilder.Format(difference))}");
        return JsonDelta.Apply(state, difference)!;
    }

    /// <returns>Null for unreadable bytes; the log contains the reason.</returns>
    public JsonNode? UncompressBytesToTree(byte[] bytes)
    {
        try
        {
            return JsonNode.Parse(TextCompression.UncompressBytes(bytes));
        }
        catch (Exception e) when (e is JsonException or InvalidDataException)
        {
            logger.LogException(e);
            return null;
        }
    }

    public void RegisterWarListener(string instance, IWarListener listener)
    {
        var topic = CacheAndStreamConstants.GuildWarStreamKey(instance);
        if (!listeners.TryGetValue(topic, out var all))
        {
            listeners.Add(topic, all = []);
            topicCacheService.RegisterTopicListener(topic, this);
        }
        if (!all.Contains(listener))
            all.Add(listener);
    }

    /// <summary>Also ends the subscription when no screen listens any more.</summary>
    public void UnregisterWarListener(string instance, IWarListener listener)
    {
        var topic = CacheAndStreamConstants.GuildWarStreamKey(instance);
        if (!listeners.TryGetValue(topic, out var all) || !all.Remove(listener) || all.Count > 0)
            return;
        listeners.Remove(topic);
        topicCacheService.UnregisterTopicListener(topic, this);
        topicCacheService.UnsubscribeFromTopic(topic);
        if (listeners.Count == 0)
            topicCacheService.UnsubscribeFromTopic(GlobalWarCacheUpdateStreamKey);
    }

    public async Task SubscribeToWarStreamAsync(string instance)
    {
        await topicCacheService.SubscribeAndListenToTopic(CacheAndStreamConstants.GuildWarStreamKey(instance));
        await topicCacheService.SubscribeAndListenToTopic(GlobalWarCacheUpdateStreamKey);
    }

    public void OnStreamPacket(string topic, StreamPacket packet)
    {
        if (topic == GlobalWarCacheUpdateStreamKey)
        {
            if (packet.CacheCleared)
                TellAll(listeners.Values.SelectMany(static x => x), static x => x.OnPacketStreamReceivedCacheAndCosmeticsRequiresUpdate());
        }
        else if (packet.WarStreamPacket is { } change)
        {
            TellAll(ListenersOf(topic), x => x.OnWarStreamPackage(change, packet.Version));
        }
    }

    public void OnTopicError(string topic, string errorMessage) => TellAll(ListenersOf(topic), x => x.OnTopicError(errorMessage));

    public void OnTopicSubscriptionError(string topic, string errorMessage) => OnTopicError(topic, errorMessage);

    public async Task OnTopicSubscriptionSuccessAsync(string topic)
    {
        foreach (var listener in ListenersOf(topic).ToArray())
            await listener.OnTopicSubscriptionSuccessAsync();
    }

    /// <summary>Gives the number by which screens above a war screen find it.</summary>
    public int TrackWarViewModel(WarViewModel war)
    {
        warViewModels.Add(++uniqueWarViewModelId, new(war));
        return uniqueWarViewModelId;
    }

    public bool UntrackWarViewModel(int id) => warViewModels.Remove(id);

    public WarViewModel? TrackedWarViewModel(int id) => warViewModels.TryGetValue(id, out var link) && link.TryGetTarget(out var war) ? war : null;

    public WarArgs CreateWarArgs() => new(ShardInstance);

    public static string CreatePlatoonInstanceKey(string uid, int number) => string.Create(CultureInfo.InvariantCulture, $"{uid}-{number}");

    public static int NumberOfPlatoonInstanceKey(string key) =>
        int.Parse(key.AsSpan(key.IndexOf('-', StringComparison.Ordinal) + 1), CultureInfo.InvariantCulture);

    public static string? OwnerOfPlatoonInstanceKey(string? key) => key?.IndexOf('-', StringComparison.Ordinal) is >= 0 and var dash ? key[..dash] : null;

    /// <summary>Each order has a number of its own, even if it fails.</summary>
    private IRequestBuilder Prepare(string instance, WarCommandRequest command)
    {
        command.CommandIndex = commandIndex++;
        command.Instance = instance;
        return networkService.Do(command).ResponseHandling(ResponseHandling.ShowError);
    }

    private void NoticeDawn(GameResponse response)
    {
        if (response is not SyncResponse { IsErroredOrMaintenance: false } told)
            return;
        var hasEnded = wasNight && !(told.GuildWarFightPhase || told.ClusterWarFightPhase);
        wasNight = told.GuildWarFightPhase || told.ClusterWarFightPhase;
        if (hasEnded)
            FetchPay();
    }

    private string ShardInstance => player.Shard.ToString(CultureInfo.InvariantCulture);

    private List<IWarListener> ListenersOf(string topic) => listeners.GetValueOrDefault(topic) ?? [];

    /// <summary>Goes through a copy: a listener may close its screen or open another.</summary>
    private static void TellAll(IEnumerable<IWarListener> all, Action<IWarListener> tell)
    {
        foreach (var listener in all.ToArray())
            tell(listener);
    }
}
