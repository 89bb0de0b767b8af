using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>What the player is and owns. Each part keeps its own: the things, the refills, the house.</summary>
public sealed partial class PlayerDataService
{
    public Dictionary<string, MonsterInstance> MonsterData => owned.Monsters;
    public Dictionary<string, PostCardInstance> PostCardData => owned.PostCards;
    public Dictionary<string, AccessoryInstance> AccessoryData => owned.Accessories;
    public Dictionary<string, SubAccessoryInstance> SubAccessoryData => owned.SubAccessories;
    public Dictionary<string, SpiritInstance> SpiritData => owned.Spirits;
    public Dictionary<string, long> CommonAccessoryData => owned.CommonAccessories;
    public Dictionary<string, long> CommonSubAccessoryData => owned.CommonSubAccessories;
    public Dictionary<string, long> CommonAccessoryMaxData => owned.AllCommonAccessories;
    public Dictionary<string, long> CommonSubAccessoryMaxData => owned.AllCommonSubAccessories;

    public Dictionary<string, long> Currencies => AmountsOf(Belonging.Currencies);
    public Dictionary<string, long> ImproveItems => AmountsOf(Belonging.ImproveItems);
    public Dictionary<string, long> AwkTokens => AmountsOf(Belonging.AwkTokens);
    public Dictionary<string, long> Recipes => AmountsOf(Belonging.Recipes);
    public Dictionary<string, long> Tickets => AmountsOf(Belonging.Tickets);
    public Dictionary<string, long> FreeGems => AmountsOf(Belonging.FreeGems);
    public Dictionary<string, long> MaestroBrushTokens => AmountsOf(Belonging.MaestroBrushTokens);
    public Dictionary<string, long> Awks => owned.Awakenings;
    public Dictionary<string, long> TotalGems => owned.AllGems;
    public Dictionary<string, (ChestClient Chest, int Quantity)> Chests => owned.Chests;
    public Dictionary<string, long> Gems { get; } = [];

    /// <summary>By shop, then by trade.</summary>
    public Dictionary<string, Dictionary<string, long>> Shops { get; } = [];

    public Dictionary<RefillableCurrency, RefillableCurrencyProgress> RefillablesProgress => refills.Progress;
    public Dictionary<RefillableCurrency, long> Refillables => refills.Amounts;
    public long RefillableCheckUtx => refills.CountedUntil;
    public int InvestigateStoneRefillsToday => refills.InvestigationsBoughtToday;
    public int ArenaStoneRefillsToday => refills.ArenaBoughtToday;
    public int ClusterArenaStoneRefillsToday => refills.ClusterArenaBoughtToday;

    public GuildIncidental? Guild => house.Guild;
    public bool CanFish => house.CanFish;
    public Dictionary<string, long> CatBounties => house.CatBounties;
    public Dictionary<string, CatMilestoneClient> CatMilestones => house.CatMilestones;
    public Dictionary<string, int> CatMilestonesClaimed => house.CatMilestonesClaimed;

    public List<string> Relationships { get; private set; } = [];
    public HashSet<string> ClientFlags { get; private set; } = [];
    public List<FriendEntry> Friends { get; private set; } = [];
    public List<FriendEntry> FriendRequests { get; private set; } = [];
    public UserDataIncidental? User { get; private set; }
    public int VipPoints { get; private set; }
    public long TotalPower { get; private set; }
    public long Stamina => Refillables.GetValueOrDefault(RefillableCurrency.Stam);

    /// <summary>Earliest time of the next visit to the guild that counts. Only this run of the game remembers it.</summary>
    public long NextGuildLogin { get; set; }
    public long PaidStonesBoughtToday { get; set; }

    /// <summary>By name.</summary>
    public Dictionary<string, long> AmountsOf(Belonging kind) => owned.AmountsOf(kind);

    /// <summary>The player lives nowhere any more, and knows it before the server tells.</summary>
    public void ForgetGuild() => house.Leave();
}
