using Brindle.Battle;

namespace Duskmere;

/// <summary>
/// The rule book of progress and prices. Clients show what it says, the server charges and grants by it.
/// </summary>
public static partial class Tables
{
    public const int MAX_AWAKENING = 4;
    public const int MAX_SPIRIT_LEVEL = 20;
    public const int MAX_GEM_LEVEL = 15;
    public const int MAX_CLUSTER_ARENA_REFILLS = 5;

    /// <summary>Levels that each limit break opens.</summary>
    public const int LEVEL_CAP = 25;

    public const int MAX_VIP_LEVEL = 12;
    public const int AWAKENING_MONSTER_COST = 1;
    public const int AWAKENING_POSTCARD_COST = 1;
    public const int POTENTIAL_POTION_COST = 1;

    /// <summary>Charged by nothing: potential is paid for with drinks and stones.</summary>
    public const int POTENTIAL_GOLD_COST = 5000;

    public const string RECIPE_PREFIX = "Recipe";

    /// <summary>How far equipment may be above the player's rank.</summary>
    public const int ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP = 10;

    public const int EVENT_STAM_INVESTIGATE_COST = 30;
    public const string MAIN_TOWER_INVESTIGATE_TICKET_NAME = "InvestigationTicket";

    /// <summary>Price of a character as the picture of a profile.</summary>
    public static readonly Dictionary<MonsterRarity, int> PortraitCostTable = new()
    {
        [MonsterRarity.R] = 750,
        [MonsterRarity.SR] = 2500,
        [MonsterRarity.SSR] = 3500,
    };

    public static readonly BattleStats[] ArenaRaidBoostStats =
        [BattleStats.HP, BattleStats.Atk, BattleStats.PAtk, BattleStats.PDef, BattleStats.MAtk, BattleStats.MDef];

    public static int MAX_RANK => XPForHeroLevel.Length;

    public static int MAX_HISTORY_LEVEL => HistoryLevelCosts.Length;

    public static int MAX_ARCANE_LEVEL => Math.Min(ArcaneLightLevelCosts.Length, ArcaneEmptyBottleLevelCosts.Length);

    public static int MaxAffinityLevel => AffinityForLevel.Length - 1;

    public static int MaxCharacterLevel(int limitBreaks) => Math.Min(LEVEL_CAP * (limitBreaks + 1), XPForCharLevel.Length);

    public static int MaxLimitBreaks(MonsterRarity rarity) => rarity is >= MonsterRarity.R and <= MonsterRarity.SSR
        ? (int)rarity + 5
        : throw new ArgumentException("Not a valid rarity");

    public static int GuildMemberLimit(int guildLevel) => Math.Min(2 * guildLevel + 18, 50);

    public static int GuildMemberLimitForXp(long xp) => GuildMemberLimit(GuildLevel(xp));

    public static int MaxFriends(int playerRank) => playerRank switch
    {
        < 3 => 0,
        < 100 => 100,
        _ => Math.Min(2 * playerRank - 50, 210),
    };

    /// <summary>Today's eight best guilds of a shard attack once more than the others.</summary>
    public static int MaxWarAttacks(string instance, int topGuildIndex)
    {
        if (ClusterUtility.IsCluster(instance)) return 3;
        return topGuildIndex is >= 0 and <= 7 ? 2 : 1;
    }
}
