using System.Globalization;
using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Takes in what every answer of the server brings along. Owned things come one by one and are merged; counts and lists come whole.
/// </summary>
public sealed partial class PlayerDataService
{
    private void ReceiveCollectionData(GameResponse response)
    {
        var news = response.Incidentals;
        Merge<MonsterInstance, Monster>(news.Mobs, MonsterData);
        Merge<PostCardInstance, PostCard>(news.PostCards, PostCardData);
        Merge<AccessoryInstance, Accessory>(news.Accessories, AccessoryData);
        Merge<SubAccessoryInstance, SubAccessory>(news.SubAccessories, SubAccessoryData);
        Merge<SpiritInstance, Spirit>(news.Spirits, SpiritData);

        CommonAccessoryData = Counts(news.CommonEQ?.CommonAccessories) ?? CommonAccessoryData;
        CommonSubAccessoryData = Counts(news.CommonEQ?.CommonSubAccessories) ?? CommonSubAccessoryData;
        CommonAccessoryMaxData = Counts(news.CommonEQ?.CommonAccessoriesMax) ?? CommonAccessoryMaxData;
        CommonSubAccessoryMaxData = Counts(news.CommonEQ?.CommonSubAccessoriesMax) ?? CommonSubAccessoryMaxData;
        ProcessDeletedThings(news);
    }

    private void Merge<T, M>(Dictionary<string, Dictionary<string, T>>? news, Dictionary<string, T> owned) where T : IModelInstance<M> where M : Model
    {
        if (Uid is not { } uid || news?.GetValueOrDefault(uid) is not { } mine)
            return;
        foreach (var (key, instance) in mine)
        {
            if (owned.TryGetValue(key, out var former))
                instance.ModelSingleton ??= former.ModelSingleton;
            owned[key] = instance;
        }
    }

    private void ProcessDeletedThings(Incidentals news)
    {
        if (string.IsNullOrEmpty(Uid))
            return;
        foreach (var thing in news.DeletedThings ?? [])
        {
            if (thing.Uid != Uid)
                continue;
            logger.Log($"Deleted things {thing.Name}, {thing.PK}, {thing.SK}");
            var key = thing.SK ?? "";
            _ = thing.Name switch
            {
                "MonsterItem" => MonsterData.Remove(key),
                "SpiritItem" => SpiritData.Remove(key),
                "AccessoryItem" => AccessoryData.Remove(key),
                "SubAccessoryItem" => SubAccessoryData.Remove(key),
                "PostCardItem" => PostCardData.Remove(key),
                "GuildItem" => LeaveGuild(),
                _ => false,
            };
        }
    }

    /// <summary>The player lives nowhere any more, and knows it before the server tells.</summary>
    public void ForgetGuild() => Guild = null;

    private bool LeaveGuild()
    {
        Guild = null;
        return true;
    }

    private void ReceiveSyncData(GameResponse response)
    {
        var news = response.Incidentals;
        TotalPower = news.TotalPower ?? TotalPower;
        var playerChanged = TakeUser(news);
        TakeGuild(news);

        var (ownership, currency) = (news.Ownership, news.Currency);
        CatBounties = ownership?.CatsBountied ?? CatBounties;
        CatMilestones = news.CatMilestones ?? CatMilestones;
        CatMilestonesClaimed = news.CatMilestonesClaimed ?? CatMilestonesClaimed;
        foreach (var kind in Belonging.All)
            belongings[kind] = kind.In(news) ?? belongings[kind];
        TakeRefillables(currency?.Refillables);
        // After the refills: a new day among them forgets yesterday's counts, not those that this answer brings.
        InvestigateStoneRefillsToday = news.InvestigateStoneRefillsToday ?? InvestigateStoneRefillsToday;
        ArenaStoneRefillsToday = news.ArenaStoneRefillsToday ?? ArenaStoneRefillsToday;
        ClusterArenaStoneRefillsToday = news.ClusterArenaStoneRefillsToday ?? ClusterArenaStoneRefillsToday;
        Relationships = ownership?.Relationships?.ToList() ?? Relationships;
        ClientFlags = ownership?.ClientFlags ?? ClientFlags;
        Awks = Counts(ownership?.Awks) ?? Awks;
        TotalGems = Counts(ownership?.TotalGems) ?? TotalGems;
        Friends = news.Friends ?? Friends;
        FriendRequests = news.FriendRequests ?? FriendRequests;
        TakeChests(news.Chests);
        UpdateBagNotificationFlags();

        if (playerChanged)
            messenger.Send(new PlayerChangedMessage(Server: true));
        if (news.TotalPower is not null)
            messenger.Send(new TotalPowerChangedMessage(TotalPower, Server: true));
        // The server answers again: nobody has to wait any longer for what was missed.
        if (!response.IsErroredOrMaintenance)
            nextCatchUp = 0;
    }

    private bool TakeUser(Incidentals news)
    {
        if (news.Users?.Find(x => x.Uid == Uid) is not { } user)
            return false;
        User = user;
        if (VipPoints < news.MyVipPoints)
            timestamps.Refresh(NetworkCacheUtility.BannersRequest, forced: true);
        VipPoints = news.MyVipPoints;
        if (CanFish)
            Raise(NotificationFlags.CanFish);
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

    private void TakeGuild(Incidentals news)
    {
        if (Uid is not { } uid || news.Guilds?.Find(x => x.Members?.ContainsKey(uid) == true) is not { } guild)
            return;
        var former = Guild;
        Guild = guild;
        if (former is not null)
            guild.Xp ??= former.Xp ?? 0;
        else if (CanFish)
            Raise(NotificationFlags.CanFish);

        _ = long.TryParse(GetClientVariable(ClientVariable.GuildBulletinRead, "0"), CultureInfo.InvariantCulture, out var read);
        if (read < guild.MessageLastChange)
            Raise(NotificationFlags.GuildBulletin);
    }

    private void TakeChests(List<ChestsIncidentals>? chests)
    {
        if (chests is null)
            return;
        Chests.Clear();
        foreach (var entry in chests)
        {
            if (entry.Chest is { } chest)
                Chests[chest.Name] = (chest, entry.Quantity);
        }
    }

    private void UpdateBagNotificationFlags()
    {
        var canOpen = Chests.Values.Any(x => string.IsNullOrEmpty(x.Chest.Key) || Tickets.GetValueOrDefault(x.Chest.Key) >= 1);
        Show(NotificationFlags.Bag, canOpen || Tickets.GetValueOrDefault(Constants.SELECT_POSTCARD_PACK) > 0);
    }

    private void Show(string flag, bool raised)
    {
        if (raised)
            Raise(flag);
        else
            messenger.Send(new NotificationBubbleViewedMessage(flag));
    }

    private void Raise(string flag) => messenger.Send(new NotificationBubbleMessage(flag));

    private static Dictionary<string, long>? Counts<T>(Dictionary<string, T>? counts) where T : INumber<T> =>
        counts?.ToDictionary(static x => x.Key, static x => long.CreateChecked(x.Value));
}
