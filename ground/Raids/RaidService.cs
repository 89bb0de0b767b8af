using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>When raids are open, what they bring, and which friends are done for today.</summary>
[GameService]
public sealed class RaidService(
    ShardService shards, TimeService time, NetworkService network, PackageService packages, IncidentalService incidentals, IMessenger messenger)
    : IGameEntryStartAsync, IDisposable
{
    private const long SecondsRemembered = 3601;

    private readonly List<string> raidDoneFriends = [];
    private long raidDoneUpdateTime;

    public long Now => time.NowUTX;

    /// <summary>When the player has read that the hour is over.</summary>
    public long EndRead { get; set; }

    /// <summary>How many more prizes there are today, as the world has told last.</summary>
    public int WinsLeft { get; private set; }

    public Task OnGameStartAsync()
    {
        incidentals.RegisterListener(ShowDot);
        return Task.CompletedTask;
    }

    public void Dispose() => incidentals.UnregisterListener(ShowDot);

    /// <summary>Whoever belongs to it is feared tonight.</summary>
    public string HouseOfTheNight(int shard) => RaidHours.HouseOfTheNight((long)(shards.TimeOnShard(shard) - DateTime.UnixEpoch).TotalDays);

    public bool RaidOpenOnShard(int shard) => RaidHours.IsOpen(SecondOn(shard));

    /// <summary>
    /// Who of a team stands for its player, from the list of rooms to the pillow: the one on their portrait, if in the team, else one by the lot of the room.
    /// </summary>
    public static string FighterOf(RaidClient room, UserDataIncidental user)
    {
        if (room.UserMobs?.GetValueOrDefault(user.Uid!) is not { Count: > 0 } team || team.Contains(user.Icon))
            return user.Icon;
        return team[$"{room.RaidID}{user.Uid}".Sum(static x => x) % team.Count];
    }

    public static string PictureOf(string fighter) => $"Thumbnails/{fighter}.png[Square]";

    /// <summary>In the time of this device.</summary>
    public DateTime NextRaidTimeLocalOnShard(int shard) =>
        DateTime.SpecifyKind(shards.TimeOnShard(shard).AddSeconds(RaidHours.UntilNext(SecondOn(shard))).AddHours(-shards.TimeOffsetForShard(shard)), DateTimeKind.Utc).ToLocalTime();

    public void MarkFriendAsRaidDone(string uid)
    {
        CleanupRaidDoneFriends();
        raidDoneFriends.Add(uid);
        raidDoneUpdateTime = Now;
    }

    public bool IsFriendRaidDone(string uid)
    {
        CleanupRaidDoneFriends();
        return raidDoneFriends.Contains(uid);
    }

    /// <returns>Nothing where the world refuses.</returns>
    public async Task<RaidResponse?> AskAsync(RaidRequest request, ResponseHandling handling = ResponseHandling.BlockInput | ResponseHandling.ShowError)
    {
        if (await network.Do(request).ResponseHandling(handling).FetchAsync<RaidResponse>() is not { IsErroredOrMaintenance: false } reply)
            return null;
        if (request.GetRaids)
            WinsLeft = reply.MaxWinsAllowed - reply.Wins;
        return reply;
    }

    /// <summary>The largest first, with what they bring.</summary>
    public async Task<List<RaidCategoryViewModel>> DescribeAsync(IEnumerable<RaidCategoryClient> raids)
    {
        var all = raids.OrderByDescending(static x => x.Category).ToArray();
        var rewards = await packages.GetPackagesDictAsync([.. all.SelectMany(static x => new[] { x.FirstRewardPkg, x.RepeatRewardPkg }).Distinct()]) ?? [];
        return [.. all.Select(x => new RaidCategoryViewModel(x, rewards.GetValueOrDefault(x.FirstRewardPkg), rewards.GetValueOrDefault(x.RepeatRewardPkg)))];
    }

    private double SecondOn(int shard) => shards.TimeOnShard(shard).TimeOfDay.TotalSeconds;

    private void CleanupRaidDoneFriends()
    {
        if (Now - raidDoneUpdateTime < SecondsRemembered)
            return;
        raidDoneFriends.Clear();
        raidDoneUpdateTime = Now;
    }

    private void ShowDot(GameResponse response)
    {
        if (response is not SyncResponse { IsErroredOrMaintenance: false } waiting)
            return;
        if (waiting.RaidAttempts > 0)
            messenger.Send(new NotificationBubbleMessage(NotificationFlags.RaidAttempts, waiting.RaidAttempts));
        else
            messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.RaidAttempts));
    }
}

/// <summary>Something large, and what it leaves behind when it is calm.</summary>
public sealed record RaidCategoryViewModel(RaidCategoryClient RaidCategory, PackagePayout? FirstTimeReward, PackagePayout? RepeatReward)
{
    public string RaidName => RaidCategory.RaidName;
    public string NameKey => RaidCategory.Monster + "Name";
    public string TextKey => RaidCategory.Monster + "Description";
    public string Monster => RaidCategory.Monster;

    /// <summary>Large things are found in beds.</summary>
    public string BedAddress => $"RaidBed{RaidCategory.BossType + 1}";
    public string Figure => "FS" + RaidCategory.Monster;

    /// <summary>Without the air above it.</summary>
    public string Whole => Figure + "[Whole]";
    public int StarCount => RaidCategory.Category + 1;
    public long BossHpDisplay => RaidCategory.BossHp;
    public bool HasWin => RaidCategory.HasWin;
    public PackagePayout? Reward => RaidCategory.HasWin ? RepeatReward : FirstTimeReward;
    public long Xp => RaidCategory.HasWin ? RaidCategory.RepeatXp : RaidCategory.FirstXp;
    public int RoomCount => RaidCategory.Raids?.Count ?? 0;

    /// <summary>The day's prizes are won: this one waits until tomorrow.</summary>
    public bool IsForTomorrow { get; init; }
}
