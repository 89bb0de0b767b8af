using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The red dots. Of some things only the server knows whether they wait; it is asked whenever the player comes home.</summary>
[GameService]
public sealed class NLNotificationBubbleService(
    INetworkService networkService, IMessenger messenger, StoryChatService storyChat)
    : NotificationBubbleServiceBase(messenger), IGameEntryStartAsync
{
    private readonly HashSet<string> begun = [];

    public Task OnGameStartAsync() => Task.CompletedTask;

    public void SyncBubblesAsync(ResponseHandling handling = NetworkService.BLOCK_AND_SHOW_ERROR) => SyncAsync(handling).Forget();

    private async Task SyncAsync(ResponseHandling handling)
    {
        if (await networkService.Do(new SyncRequest { OnlyBubbles = true }).ResponseHandling(handling).FetchAsync<SyncResponse>() is not { IsErroredOrMaintenance: false } told)
            return;
        Count(NotificationFlags.BannerChests, told.BannerChests);
        Count(NotificationFlags.PendingFriends, told.PendingFriends);
        Switch(NotificationFlags.GuildLogin, told.GuildLogin);
        Count(NotificationFlags.RaidAttempts, told.RaidAttempts);
        Count(NotificationFlags.CatGifts, told.CatGifts);
        Switch(NotificationFlags.CanSendGift, told.CanSendGift);
        Count(NotificationFlags.CatsToSpot, told.CatsToSpot);
        Count(NotificationFlags.VipDeals, told.FreeVIPDeals);
        Switch(NotificationFlags.GuildApplicants, told.GuildApplicants);
        SwitchOnce(NotificationFlags.GuildWarFightPhase, told.GuildWarFightPhase);
        SwitchOnce(NotificationFlags.ClusterWarFightPhase, told.ClusterWarFightPhase);
        Notify();
        storyChat.SendNotificationBubble_CharacterAffinityReward();
    }

    private void Count(string flag, int count)
    {
        if (count > 0)
            SetFlagInt(flag, count, dontNotify: true);
        else
            RemoveFlag(flag, dontNotify: true);
    }

    private void Switch(string flag, bool isOn)
    {
        if (isOn)
            SetFlag(flag, dontNotify: true);
        else
            RemoveFlag(flag, dontNotify: true);
    }

    /// <summary>For what lasts for hours: whoever has looked isn't told again until the next time.</summary>
    private void SwitchOnce(string flag, bool isOn)
    {
        if (isOn && begun.Add(flag))
            SetFlag(flag, dontNotify: true);
        else if (!isOn && begun.Remove(flag))
            RemoveFlag(flag, dontNotify: true);
    }
}
