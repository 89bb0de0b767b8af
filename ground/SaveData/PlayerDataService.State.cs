using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>What the player owns and is, as the server told it last.</summary>
public sealed partial class PlayerDataService
{
    private readonly Dictionary<Belonging, Dictionary<string, long>> belongings = Belonging.All.ToDictionary(static x => x, static _ => new Dictionary<string, long>());

    public Dictionary<string, MonsterInstance> MonsterData { get; private set; } = [];
    public Dictionary<string, PostCardInstance> PostCardData { get; private set; } = [];
    public Dictionary<string, AccessoryInstance> AccessoryData { get; private set; } = [];
    public Dictionary<string, SubAccessoryInstance> SubAccessoryData { get; private set; } = [];
    public Dictionary<string, SpiritInstance> SpiritData { get; private set; } = [];

    public Dictionary<string, long> CommonAccessoryData { get; private set; } = [];
    public Dictionary<string, long> CommonSubAccessoryData { get; private set; } = [];
    public Dictionary<string, long> CommonAccessoryMaxData { get; private set; } = [];
    public Dictionary<string, long> CommonSubAccessoryMaxData { get; private set; } = [];

    public Dictionary<string, long> Currencies => AmountsOf(Belonging.Currencies);
    public Dictionary<string, long> Gems { get; } = [];

    /// <summary>By shop, then by trade.</summary>
    public Dictionary<string, Dictionary<string, long>> Shops { get; } = [];
    public Dictionary<string, long> ImproveItems => AmountsOf(Belonging.ImproveItems);
    public Dictionary<string, long> Awks { get; private set; } = [];
    public Dictionary<string, long> AwkTokens => AmountsOf(Belonging.AwkTokens);
    public Dictionary<string, long> Recipes => AmountsOf(Belonging.Recipes);
    public Dictionary<string, long> Tickets => AmountsOf(Belonging.Tickets);
    public Dictionary<string, long> FreeGems => AmountsOf(Belonging.FreeGems);
    public Dictionary<string, long> TotalGems { get; private set; } = [];
    public Dictionary<string, long> MaestroBrushTokens => AmountsOf(Belonging.MaestroBrushTokens);

    /// <summary>With the tickets that open them.</summary>
    public Dictionary<string, (ChestClient Chest, int Quantity)> Chests { get; } = [];

    public Dictionary<RefillableCurrency, RefillableCurrencyProgress> RefillablesProgress { get; private set; } = [];
    public Dictionary<RefillableCurrency, long> Refillables { get; } = [];
    public int InvestigateStoneRefillsToday { get; private set; }
    public int ArenaStoneRefillsToday { get; private set; }
    public int ClusterArenaStoneRefillsToday { get; private set; }

    public List<string> Relationships { get; private set; } = [];
    public HashSet<string> ClientFlags { get; private set; } = [];
    public List<FriendEntry> Friends { get; private set; } = [];
    public List<FriendEntry> FriendRequests { get; private set; } = [];
    public Dictionary<string, long> CatBounties { get; private set; } = [];
    public Dictionary<string, CatMilestoneClient> CatMilestones { get; private set; } = [];
    public Dictionary<string, int> CatMilestonesClaimed { get; private set; } = [];

    public UserDataIncidental? User { get; private set; }
    public GuildIncidental? Guild { get; private set; }
    public int VipPoints { get; private set; }
    public long TotalPower { get; private set; }

    /// <summary>Earliest time of the next visit to the guild that counts. Only this run of the game remembers it.</summary>
    public long NextGuildLogin { get; set; }
    public long PaidStonesBoughtToday { get; set; }

    /// <summary>By name.</summary>
    public Dictionary<string, long> AmountsOf(Belonging kind) => belongings[kind];
}
