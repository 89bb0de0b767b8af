using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The game's one line to the live topics and caches. It keeps the token fresh, subscribes every known topic again with each new one,
/// and passes a topic's packets to its listeners.
/// </summary>
public sealed partial class TopicCacheService : IDisposable, IRecipient<ApplicationPauseChangedMessage>
{
    private const string TopicCache = nameof(TopicCache);
    private const double SecondsBetweenRefreshes = 20 * 60;
    private const long OldToken = 3300;

    /// <summary>How long the old stream is still read after a new one is established, for packets that are on their way.</summary>
    private const double SecondsToDrain = 2;
    private const int PacketsToRemember = 500;

    private readonly IncidentalService incidentalService;
    private readonly ILogger logger;
    private readonly INetworkService networkService;
    private readonly TimeService timeService;
    private readonly IMessenger messenger;
    private readonly ILiveClientFactory clients;
    private readonly Dictionary<string, List<ITopicCacheListener>> topicListeners = [];
    private readonly Dictionary<string, CancellationTokenSource> cancellableSubscriptions = [];
    private readonly HashSet<string> wantedTopics = [];
    private readonly HashSet<(string, long)> heard = [];
    private readonly Queue<(string, long)> heardInOrder = [];
    private readonly FrameTaskSemaphoreSlim refreshTokenSemaphore = new();
    private CancellationTokenSource? refreshTokenSource;
    private ILiveClient? client;
    private long lastTokenUpdateTime;
    private bool isEnded;

    private bool HasOldToken => timeService.NowUTX >= lastTokenUpdateTime + OldToken;

    public TopicCacheService(
        IncidentalService incidentalService, ILogger logger, INetworkService networkService, TimeService timeService,
        IMessenger messenger, ILiveClientFactory clients)
    {
        (this.incidentalService, this.logger, this.networkService) = (incidentalService, logger, networkService);
        (this.timeService, this.messenger, this.clients) = (timeService, messenger, clients);
        incidentalService.RegisterListener(UpdateToken);
        messenger.Register<ApplicationPauseChangedMessage>(this);
    }

    public async Task SubscribeAndListenToTopic(string topic)
    {
        // A call from a game that has ended may still be waiting to try again.
        if (isEnded)
            return;
        if (client is null)
        {
            logger.LogError(TopicCache, $"Tried to subscribe topic {topic}, but topic provider was null");
            return;
        }

        wantedTopics.Add(topic);
        await RefreshTokenIfNeeded(force: false);
        Tell($"Subscribing to topic {topic}");
        ILiveClient asked;
        LiveSubscription? subscription = null;
        do
        {
            subscription?.Dispose();
            asked = client;
            subscription = await asked.SubscribeAsync(Constants.STREAM_CACHE_NAME, topic);
        }
        // The client of a former token is closed soon.
        while (asked != client);
        if (!wantedTopics.Contains(topic))
        {
            // Unsubscribed while the answer was on its way.
            subscription.Dispose();
            return;
        }
        if (subscription.Error is { } error)
        {
            if (cancellableSubscriptions.TryGetValue(topic, out var broken))
                broken.Cancel();
            logger.LogError(TopicCache, $"Error subscribing to a topic: {error}");
            DispenseToListeners(topic, x => x.OnTopicSubscriptionError(topic, error));
            return;
        }

        Tell($"Subscribed to topic successfully {topic}");
        if (cancellableSubscriptions.TryGetValue(topic, out var former))
            EndAfterDrainingAsync(former.Cancel).Forget();
        ListenToTopic(subscription, topic).Forget();
        await Task.WhenAll(ListenersOf(topic).Select(x => x.OnTopicSubscriptionSuccessAsync(topic)));
    }

    public async Task SubscribeAndListenToTopics(IReadOnlyList<string> topics)
    {
        foreach (var topic in topics)
            await SubscribeAndListenToTopic(topic);
    }

    /// <summary>The topic's listeners stay registered.</summary>
    public void UnsubscribeFromTopic(string topic)
    {
        wantedTopics.Remove(topic);
        if (cancellableSubscriptions.Remove(topic, out var source))
            source.Cancel();
    }

    public void RegisterTopicListener(string topic, ITopicCacheListener listener)
    {
        var all = topicListeners.GetOrCreateForCache(topic);
        if (!all.Contains(listener))
            all.Add(listener);
    }

    public void UnregisterTopicListener(string topic, ITopicCacheListener listener) => topicListeners.GetValueOrDefault(topic)?.Remove(listener);

    /// <summary>Completes when the new token is in force.</summary>
    /// <param name="force">Asks for a new one even if the present one is young.</param>
    public async Task RefreshTokenIfNeeded(bool force)
    {
        using var held = await refreshTokenSemaphore.EnterAsync();
        if (!force && !HasOldToken)
            return;
        Tell("Doing manual token refresh");
        await RequestTokenAsync();
    }

    public void Receive(ApplicationPauseChangedMessage message)
    {
        if (!message.Paused && client is not null)
            RefreshTokenIfNeeded(force: true).Forget();
    }

    public void Dispose()
    {
        isEnded = true;
        topicListeners.Clear();
        wantedTopics.Clear();
        foreach (var source in cancellableSubscriptions.Values)
            source.Cancel();
        client?.Dispose();
        refreshTokenSource?.Cancel();
        messenger.UnregisterAll(this);
        incidentalService.UnregisterListener(UpdateToken);
    }

    private void UpdateToken(GameResponse response)
    {
        if (response.Incidentals.SubscribeToken is not { Length: > 0 } token)
            return;
        refreshTokenSource?.Cancel();

        Tell("A new token arrived; connecting with it.");
        var former = client;
        client = clients.Create(token);
        refreshTokenSource = new();
        lastTokenUpdateTime = timeService.NowUTX;
        var moves = cancellableSubscriptions.Keys.ToArray().Select(SubscribeAndListenToTopic).ToArray();
        if (former is not null)
            CloseAfterMovingAsync(former, moves).Forget();
        RefreshTokenAfterTimeAsync(refreshTokenSource.Token).Forget();
    }

    /// <summary>The old connection goes on until all topics have moved, so that no packet falls between the two.</summary>
    private async Task CloseAfterMovingAsync(ILiveClient former, Task[] moves)
    {
        try
        {
            await Task.WhenAll(moves);
        }
        finally
        {
            await EndAfterDrainingAsync(former.Dispose);
        }
    }

    private static async Task EndAfterDrainingAsync(Action end)
    {
        try
        {
            await Wait.Seconds(SecondsToDrain);
        }
        finally
        {
            end();
        }
    }

    /// <summary>False for a packet that the other stream has brought already.</summary>
    private bool IsNew(string topic, long number)
    {
        if (number == 0)
            return true;
        if (!heard.Add((topic, number)))
            return false;
        heardInOrder.Enqueue((topic, number));
        if (heardInOrder.Count > PacketsToRemember)
            heard.Remove(heardInOrder.Dequeue());
        return true;
    }

    /// <summary>Ends with the arrival of a new token, and with nothing else.</summary>
    private async Task RefreshTokenAfterTimeAsync(CancellationToken cancel)
    {
        while (true)
        {
            await Wait.Seconds(SecondsBetweenRefreshes, cancel);
            Tell("Refreshing token");
            try
            {
                if (await RequestTokenAsync() is not { IsErroredOrMaintenance: false })
                    Tell("Token refresh failed, will try again later");
            }
            catch (Exception e) when (!cancel.IsCancellationRequested)
            {
                logger.LogError(TopicCache, $"Token refresh failed: {e.Message}");
            }
        }
    }

    private Task<MessageFeedResponse?> RequestTokenAsync() =>
        networkService.Do<MessageFeedRequest>().ResponseHandling(ResponseHandling.None).FetchAsync<MessageFeedResponse>();

    private async Task ListenToTopic(LiveSubscription subscription, string topic)
    {
        var source = new CancellationTokenSource();
        cancellableSubscriptions[topic] = source;
        using (subscription)
        {
            try
            {
                await foreach (var message in subscription.ReadAsync(source.Token))
                {
                    source.Token.ThrowIfCancellationRequested();
                    if (message.Bytes is { } bytes)
                    {
                        if (!IsNew(topic, message.Number))
                            continue;
                        var packet = CommonUtils.DeserializeBinary<StreamPacket>(bytes)!;
                        DispenseToListeners(topic, x => x.OnStreamPacket(topic, packet));
                    }
                    else if (message.Text is not null)
                    {
                        logger.LogError(TopicCache, "Received unexpected text message from topic. Expecting Binary");
                    }
                    else if (message.Error is { } error && cancellableSubscriptions.GetValueOrDefault(topic) == source)
                    {
                        logger.LogError(TopicCache, $"Received error message from topic: {error}");
                        source.Cancel();
                        DispenseToListeners(topic, x => x.OnTopicError(topic, error));
                    }
                }
            }
            catch (OperationCanceledException) when (source.IsCancellationRequested)
            {
                Tell($"Subscription to topic {topic} was cancelled");
            }
            catch (Exception e) when (cancellableSubscriptions.GetValueOrDefault(topic) is { } current && current != source)
            {
                Tell($"The former subscription to topic {topic} ended: {e.Message}");
            }
            catch (Exception e)
            {
                // A device that wakes after hours finds the line closed, and listens again with a new token.
                if (HasOldToken)
                    Tell($"The subscription to topic {topic} ended with its token");
                else
                    logger.LogError(TopicCache, $"Error listening to topic: {e.Message}");
                DispenseToListeners(topic, x => x.OnTopicSubscriptionError(topic, e.Message));
            }
        }
    }

    private void DispenseToListeners(string topic, Action<ITopicCacheListener> tell)
    {
        foreach (var listener in ListenersOf(topic))
            tell(listener);
    }

    private ITopicCacheListener[] ListenersOf(string topic) => topicListeners.TryGetValue(topic, out var all) ? [.. all] : [];

    private void Tell(string text) => logger.Log($"TOPICCACHE - {text}");
}
