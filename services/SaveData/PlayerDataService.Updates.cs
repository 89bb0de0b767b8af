using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Hands on what every answer of the server brings along.</summary>
public sealed partial class PlayerDataService
{
    public List<FriendEntry> Friends { get; private set; } = [];
    public List<FriendEntry> FriendRequests { get; private set; } = [];
    public long PaidStonesBoughtToday { get; set; }

    private void ReceiveCollectionData(GameResponse response)
    {
        var news = response.Incidentals;
        owned.TakeThings(news, Uid);
        foreach (var thing in news.DeletedThings ?? [])
        {
            if (string.IsNullOrEmpty(Uid) || thing.Uid != Uid)
                continue;
            logger.Log($"Deleted things {thing.Name}, {thing.PK}, {thing.SK}");
            if (thing.Name != "GuildItem")
                owned.Remove(thing);
            else if (thing.SK == house.Gid)
                house.Leave();
        }
    }

    private void ReceiveSyncData(GameResponse response)
    {
        var news = response.Incidentals;
        var playerChanged = TakeUser(news);
        _ = long.TryParse(GetClientVariable(ClientVariable.GuildBulletinRead, "0"), CultureInfo.InvariantCulture, out var bulletinRead);
        house.Take(news, Uid, bulletinRead);
        owned.TakeAmounts(news);
        refills.Take(news);
        Friends = news.Friends ?? Friends;
        FriendRequests = news.FriendRequests ?? FriendRequests;
        messenger.ShowDot(NotificationFlags.Bag, owned.CanOpenSomething);

        if (playerChanged)
            messenger.Send(new PlayerChangedMessage(Server: true));
        if (news.TotalPower is not null)
            messenger.Send(new TotalPowerChangedMessage(TotalPower, Server: true));
        // The server answers again, so what was missed can be asked for at once.
        isServerSilent &= response.IsErroredOrMaintenance;
    }

    private bool TakeUser(Incidentals news)
    {
        var formerPoints = VipPoints;
        if (profile.Take(news) is not { } user)
            return false;
        if (formerPoints < VipPoints)
            timestamps.Refresh(NetworkCacheUtility.BannersRequest, forced: true);
        house.TakePlayer(user);
        TellCrashReporting(user.Uid!);
        return true;
    }

    /// <summary>The game goes on even where its failures can't be reported.</summary>
    private void TellCrashReporting(string uid)
    {
        if (crashReporting is not { IsCollectionEnabled: true })
            return;
        try
        {
            crashReporting.SetUserId(uid);
        }
        catch (Exception e)
        {
            logger.LogWarning(Tag, $"Crash reports come without a player: {e.Message}");
        }
    }
}
