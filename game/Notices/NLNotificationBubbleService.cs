using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The red dots. For some of them the server is asked, whenever the player comes home.</summary>
[GameService]
public sealed class NLNotificationBubbleService(
    INetworkService networkService, IMessenger messenger, StoryChatService storyChat)
    : NotificationBubbleServiceBase(messenger), IGameEntryStartAsync
{
    private readonly IMessenger messenger = messenger;

    /// <summary>Whoever has moved in is told at once what waits there.</summary>
    public Task OnGameStartAsync()
    {
        messenger.Register<NLNotificationBubbleService, HouseChangedMessage>(this, static (x, _) => x.SyncBubblesAsync(ResponseHandling.None));
        return Task.CompletedTask;
    }

    public void SyncBubblesAsync(ResponseHandling handling = NetworkService.BLOCK_AND_SHOW_ERROR) => SyncAsync(handling).Forget();

    private async Task SyncAsync(ResponseHandling handling)
    {
        using var cleared = new ClearedDots(messenger);
        if (await networkService.Do(new SyncRequest { OnlyBubbles = true }).ResponseHandling(handling).FetchGoodAsync<SyncResponse>() is not { } told)
            return;
        Count(NotificationFlags.BannerChests, told.BannerChests);
        Count(NotificationFlags.PendingFriends, told.PendingFriends);
        Switch(NotificationFlags.GuildLogin, told.GuildLogin);
        Count(NotificationFlags.RaidAttempts, told.RaidAttempts);
        Count(NotificationFlags.CatGifts, told.CatGifts);
        Switch(NotificationFlags.CanSendGift, told.CanSendGift);
        Switch(NotificationFlags.HouseGift, told.HouseGift);
        Count(NotificationFlags.CatsToSpot, told.CatsToSpot);
        Count(NotificationFlags.VipDeals, told.FreeVIPDeals);
        Switch(NotificationFlags.GuildApplicants, told.GuildApplicants);
        Switch(NotificationFlags.GuildWarFightPhase, told.GuildWarFightPhase);
        Switch(NotificationFlags.ClusterWarFightPhase, told.ClusterWarFightPhase);
        Notify();
        storyChat.SendNotificationBubble_CharacterAffinityReward();

        void Count(string flag, int count)
        {
            if (count <= 0)
                RemoveFlag(flag, dontNotify: true);
            else if (!cleared.Contains(flag))
                SetFlagInt(flag, count, dontNotify: true);
        }

        void Switch(string flag, bool isOn)
        {
            if (!isOn)
                RemoveFlag(flag, dontNotify: true);
            else if (!cleared.Contains(flag))
                SetFlag(flag, dontNotify: true);
        }
    }
}
