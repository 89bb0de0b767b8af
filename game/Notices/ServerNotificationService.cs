using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Turns what the server sends to the player, and to all players of the shard, into messages: notices, invitations to raids, and houses that let the player in
/// or send them away.
/// </summary>
[GameEntryPointInitializeAfter(typeof(PlayerDataService))]
[GameService]
public sealed class ServerNotificationService(
    TopicCacheService topicCacheService, IMessenger messenger, PlayerProfile player, PlayerSave save,
    HouseMembership membership, ILogger logger, TimeService timeService, INetworkService networkService,
    ChatService chatService, FriendsService friendsService, HouseService houses) : IGameEntryPointInitializerAsync, ITopicCacheListener
{
    private const string Tag = "Notices";
    private const string LastShown = "LastNoti";
    private const int SecondsBetweenReconnects = 5;
    private const double MostSecondsAtStart = 3;

    /// <summary>
    /// In seconds. New tokens renew a subscription more often. After a longer one the device has slept, and a line may have died without a word.
    /// </summary>
    private const int LongestSubscription = 1800;

    /// <summary>Older notices aren't shown any more.</summary>
    public const int SecondsOfInterest = 600;

    /// <summary>Notices from before the start, until they were shown.</summary>
    private List<ServerNotification>? history;
    private double reconnectTime;

    /// <summary>The player's own topic was lost, and what it has told since then isn't made up for yet.</summary>
    private bool hasMissedNews;
    private long lastSubscribed;

    private string ShardTopic => CacheAndStreamConstants.ShardNotificationsKey(player.Shard);

    /// <summary>The game doesn't wait for long.</summary>
    public Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        if (player.User is null)
            return Task.CompletedTask;
        var listening = ListenAsync();
        listening.Forget();
        return Task.WhenAny(listening, Wait.UnscaledSeconds(MostSecondsAtStart, cancel));
    }

    private async Task ListenAsync()
    {
        topicCacheService.RegisterTopicListener(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid!), this);
        history = await topicCacheService.FetchList<ServerNotification>(ShardTopic, chat: false, compressed: false);
        // Registered first: a later listener would never hear that the subscription was refused.
        topicCacheService.RegisterTopicListener(ShardTopic, this);
        await topicCacheService.SubscribeAndListenToTopic(ShardTopic);
    }

    public void OnStreamPacket(string topic, StreamPacket packet)
    {
        if (packet.ServerNotification is { } notice)
            Show(notice);
        else if (packet.RaidInvite is { } invite)
            messenger.Send(new RaidInviteMessage
            {
                RaidID = invite.ID, RaidName = invite.Name, Message = invite.Sender,
                RaidPassword = invite.Password, FreeSeats = invite.FreeSeats
            });
        else if (packet.Ping is { } ping)
            AnswerPingAsync(ping).Forget();
        else if (packet.GuildAccepted is { } house)
            EnterHouseAsync(house).Forget();
        else if (packet.GuildKicked)
            LeaveHouse();
        else if (packet.GuildDeclined is { } shut)
            messenger.Send(new HouseDeclinedMessage(shut));
        else if (packet.GuildApplicants)
            TellOfKnock();
        else if (packet.GuildChanged && membership.Gid is { } changed)
            houses.FetchAsync(changed).Forget();
        else if (packet.FriendsChanged)
            friendsService.FollowAsync().Forget();
        else if (packet.ArenaChanged)
            messenger.Send(new ArenaChangedMessage());
    }

    public void OnTopicError(string topic, string errorMessage) => ReconnectToTopic(topic).Forget();

    public void OnTopicSubscriptionError(string topic, string errorMessage) => ReconnectToTopic(topic).Forget();

    /// <summary>Not awaited: the subscription isn't complete until this returns.</summary>
    public Task OnTopicSubscriptionSuccessAsync(string topic)
    {
        if (topic == ShardTopic)
            return Task.CompletedTask;
        var hasSlept = lastSubscribed != 0 && timeService.NowUTX > lastSubscribed + LongestSubscription;
        lastSubscribed = timeService.NowUTX;
        if (hasMissedNews || hasSlept)
            CatchUpAsync().Forget();
        return Task.CompletedTask;
    }

    /// <summary>Called once by the toasts, when they can be shown.</summary>
    public void ProcessNotificationHistory()
    {
        var now = timeService.NowUTX;
        foreach (var notice in (history ?? []).Where(x => x.Utx <= now + SecondsOfInterest))
        {
            if (save.Data?.GetCustomLong(LastShown, 0) is { } shown && (notice.Utx > shown || shown > now + SecondsOfInterest)
                && notice.Utx > now - SecondsOfInterest)
            {
                Show(notice);
            }
        }
        history = null;
    }

    private void Show(ServerNotification notice)
    {
        logger.Log($"ServerNotification: {notice.Key}, args={string.Join(",", notice.Args ?? [])}, uid:{notice.Uid}");
        messenger.Send(new ServerNotificationMessage(notice.Key, notice.Args ?? [], notice.Uid ?? ""));
        save.Data?.SetCustomLong(LastShown, notice.Utx);
        save.WriteAsync().Forget();
    }

    private async Task AnswerPingAsync(string ping)
    {
        if (await networkService.Do(new ChatRequest { AckPing = ping }).ResponseHandling(ResponseHandling.None).FetchGoodAsync<ChatResponse>() is null)
            logger.LogWarning(Tag, "Ping failed");
    }

    private async Task EnterHouseAsync(string house)
    {
        if (await houses.FetchAsync(house))
            await chatService.NotifyGuildJoined(tokenRefresh: true);
        else
            logger.LogWarning(Tag, "Failed to fetch guild data");
    }

    private void TellOfKnock()
    {
        messenger.ShowDot(NotificationFlags.GuildApplicants);
        messenger.Send(new HouseKnockMessage());
    }

    private void LeaveHouse()
    {
        if (membership.Gid is not { } house)
            return;
        membership.Leave();
        chatService.NotifyGuildLeft(house);
    }

    /// <summary>Nobody sends the lost packets again, so whatever they may have told is asked for.</summary>
    private async Task CatchUpAsync()
    {
        hasMissedNews = false;
        // Only the houses know which of them still think about the player. They tell whoever applies again.
        houses.ForgetKnocks(static _ => true);
        messenger.Send(new HouseKnockMessage());
        messenger.Send(new ArenaChangedMessage());
        if (!await friendsService.FollowAsync())
            hasMissedNews = true;
    }

    /// <summary>The player's own topic belongs to the chat, which never lets go of it.</summary>
    private async Task ReconnectToTopic(string topic)
    {
        if (topic != ShardTopic)
        {
            hasMissedNews = true;
            return;
        }
        var wait = reconnectTime + SecondsBetweenReconnects - Host.Current.Time.UnscaledSeconds;
        if (wait > 0)
            await Wait.UnscaledSeconds(wait);
        reconnectTime = Host.Current.Time.UnscaledSeconds;
        await topicCacheService.SubscribeAndListenToTopic(topic);
    }
}
