using Duskmere;

namespace Nightlore;

/// <summary>Knows when raids are open, what they pay, and which friends have no wins left.</summary>
[GameService]
public sealed class RaidService(
    ShardService shards, TimeService time, NetworkService network, PackageService packages)
{
    private const long SecondsRemembered = 3601;

    private readonly List<string> raidDoneFriends = [];
    private long raidDoneUpdateTime;

    public long Now => time.NowUTX;

    /// <summary>Time at which the player saw the message that the hour is over.</summary>
    public long EndRead { get; set; }

    /// <summary>Wins left today, according to the server's last answer.</summary>
    public int WinsLeft { get; private set; }

    /// <summary>The house whose characters hit harder tonight.</summary>
    public string HouseOfTheNight(int shard) => RaidHours.HouseOfTheNight((long)(shards.TimeOnShard(shard) - DateTime.UnixEpoch).TotalDays);

    public bool RaidOpenOnShard(int shard) => RaidHours.IsOpen(SecondOn(shard));

    public static string PictureOf(string fighter) => $"Thumbnails/{fighter}.png[Square]";

    /// <summary>Start of the next raid hour, in this device's time zone.</summary>
    public DateTime NextRaidTimeLocalOnShard(int shard) =>
        DateTime.SpecifyKind(shards.TimeOnShard(shard).AddSeconds(RaidHours.UntilNext(SecondOn(shard))).AddHours(-shards.TimeOffsetForShard(shard)),
            DateTimeKind.Utc).ToLocalTime();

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

    /// <returns>Null when the server has refused.</returns>
    public async Task<RaidResponse?> AskAsync(RaidRequest request, ResponseHandling handling = ResponseHandling.BlockInput | ResponseHandling.ShowError)
    {
        if (await network.Do(request).ResponseHandling(handling).FetchGoodAsync<RaidResponse>() is not { } reply)
            return null;
        if (request.GetRaids)
            WinsLeft = reply.MaxWinsAllowed - reply.Wins;
        return reply;
    }

    /// <summary>The categories with their rewards, the hardest first.</summary>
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
}

/// <summary>A raid category with its rewards.</summary>
public sealed record RaidCategoryViewModel(RaidCategoryClient RaidCategory, PackagePayout? FirstTimeReward, PackagePayout? RepeatReward)
{
    public string RaidName => RaidCategory.RaidName;
    public string NameKey => RaidCategory.Monster + "Name";
    public string TextKey => RaidCategory.Monster + "Description";
    public string Monster => RaidCategory.Monster;

    /// <summary>Picture of the opponent's bed.</summary>
    public string BedAddress => $"RaidBed{RaidCategory.BossType + 1}";
    public string Figure => "FS" + RaidCategory.Monster;

    /// <summary>The opponent's figure without the empty space above it.</summary>
    public string Whole => Figure + "[Whole]";
    public int StarCount => RaidCategory.Category + 1;
    public long BossHpDisplay => RaidCategory.BossHp * RaidCategoryClient.PartsOfHp;
    public bool HasWin => RaidCategory.HasWin;
    public PackagePayout? Reward => RaidCategory.HasWin ? RepeatReward : FirstTimeReward;
    public long Xp => RaidCategory.HasWin ? RaidCategory.RepeatXp : RaidCategory.FirstXp;
    public int RoomCount => RaidCategory.Raids?.Count ?? 0;
}
