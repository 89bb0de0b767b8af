using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Who the player is, according to the server's last answer: name and rank, loyalty, and where the player lives among the academies.</summary>
public sealed class PlayerProfile(
    PlayerSave save, IModelContainerProvider<Monster> monsters, ShardService shards, ClusterService clusters, JsonInvalidationService content)
{
    public UserDataIncidental? User { get; private set; }
    public long TotalPower { get; private set; }
    public int VipPoints { get; private set; }

    public string? Uid => save.Data?.Uid;

    /// <summary>The code with which the player finds this account again on another device.</summary>
    public string? RCode => save.Data?.Rcode;

    public long Exp => User?.Exp ?? 0;
    public int Rank => Tables.HeroLevel(Exp);
    public long EXPAtCurrentRank => Tables.HeroXpAtLevel(Rank);
    public long ExpToNextRank => Tables.HeroXpAtLevel(Rank + 1);
    public float ExpFill => Fill(Exp, EXPAtCurrentRank, ExpToNextRank);
    public int MaxPlayerRank => content.ClientConfig.MaxPlayerRank;
    public bool IsAtMaxPlayerRank => Rank >= MaxPlayerRank;
    public float XpBonus => (User?.XpBonus ?? 0) / 100;

    public string CustomName => User?.CustomName ?? "";
    public string CustomMessage => User?.CustomMessage ?? "";
    public string PrivateName => User?.PrivateName ?? "";
    public int BirthMonth => User is { BirthMonth: not 0 } user ? user.BirthMonth : 1;
    public int BirthDay => User is { BirthDay: not 0 } user ? user.BirthDay : 1;
    public bool BirthdayChangeFree => User is { BirthDay: 0, BirthMonth: 0 };
    public string Icon => User?.Icon ?? "";
    public string? IconAddress => User?.IconAddress;
    public MonsterRarity IconRarity => monsters.Get(Icon)?.Rarity ?? default;
    public Monster? FavoriteMob => monsters.Get(Icon) ?? monsters.Get(Constants.DEFAULT_FAVORITE);

    public int VipLevel => CommonUtils.VIPLevel(VipPoints);
    public int VipPointsAtCurrentLevel => CommonUtils.VIPPoints(VipLevel);
    public int VipPointsToNextLevel => CommonUtils.VIPPoints(Math.Min(VipLevel + 1, Tables.MAX_VIP_LEVEL));
    public float VipFill => Fill(VipPoints, VipPointsAtCurrentLevel, VipPointsToNextLevel);

    /// <summary>How much of a bar to fill, in proportion to the points that are written beside it.</summary>
    public float VipShare => VipPoints < VipPointsToNextLevel ? (float)VipPoints / VipPointsToNextLevel : 1;

    public int Shard => User?.Shard ?? 0;
    public string ShardName => shards.ShardName(Shard);
    public string? Cluster => clusters.ClusterForShard(Shard);

    public bool IsNotificationBlocked(NotificationType type) => User?.PushBlocks?.GetValueOrDefault(type) ?? false;

    /// <summary>The companion whom the server names. Null unless it is one of those on offer: earlier versions name none.</summary>
    public Monster? FindCompanion(string? name) =>
        name is not null && content.ClientConfig.IntroSummonChoices?.Exists(x => x.Name == name) == true ? monsters.Get(name) : null;

    /// <returns>Null when the answer contains nothing about the player.</returns>
    internal UserDataIncidental? Take(Incidentals news)
    {
        TotalPower = news.TotalPower ?? TotalPower;
        if (news.Users?.Find(x => x.Uid == Uid) is not { } user)
            return null;
        (User, VipPoints) = (user, news.MyVipPoints);
        return user;
    }

    private static float Fill(long value, long start, long end) => start == end ? 1 : (float)(value - start) / (end - start);
}
