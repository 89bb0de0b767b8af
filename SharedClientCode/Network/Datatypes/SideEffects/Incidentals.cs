using Brindle.Battle;

namespace Duskmere;

/// <summary>
/// What else a call has changed. An absent member is no news. The player's own counts and lists come whole and replace
/// what the client has; items, users, guilds and deletions come one by one.
/// </summary>
public sealed class Incidentals
{
    /// <summary>Newer data has a higher number, because answers may arrive in another order than they were sent. 0 if unknown.</summary>
    public long Order { get; set; }

    public CurrencyIncidental? Currency { get; set; }
    public OwnershipIncidental? Ownership { get; set; }

    /// <summary>By owner, then by the character's name.</summary>
    public Dictionary<string, Dictionary<string, MonsterInstance>>? Mobs { get; set; }

    /// <summary>By owner, then by the postcard's name.</summary>
    public Dictionary<string, Dictionary<string, PostCardInstance>>? PostCards { get; set; }

    /// <summary>By owner, then by id; so are the next two.</summary>
    public Dictionary<string, Dictionary<string, SpiritInstance>>? Spirits { get; set; }

    public Dictionary<string, Dictionary<string, AccessoryInstance>>? Accessories { get; set; }
    public Dictionary<string, Dictionary<string, SubAccessoryInstance>>? SubAccessories { get; set; }
    public List<UserDataIncidental>? Users { get; set; }
    public Dictionary<string, int>? AwkTokens { get; set; }
    public Dictionary<string, int>? MaestroBrushTokens { get; set; }
    public Dictionary<string, CatMilestoneClient>? CatMilestones { get; set; }
    public List<FriendEntry>? Friends { get; set; }
    public List<FriendEntry>? FriendRequests { get; set; }

    /// <summary>By the names of <see cref="ImproveItemName"/>.</summary>
    public Dictionary<string, int>? ImproveItems { get; set; }

    public List<GuildInviteEntry>? GuildInvites { get; set; }
    public Dictionary<string, PackagePayout>? Packages { get; set; }
    public List<MailboxRow>? Mailbox { get; set; }
    public List<GuildIncidental>? Guilds { get; set; }
    public Dictionary<string, int>? Tickets { get; set; }
    public Dictionary<string, int>? Recipes { get; set; }
    public MissionsClient? Missions { get; set; }
    public List<ChestsIncidentals>? Chests { get; set; }
    public PlatoonsIncidental? Platoons { get; set; }
    public List<DeletedThingsIncidental>? DeletedThings { get; set; }

    /// <summary>Opens the player's topics for a while.</summary>
    [Secret]
    public string? SubscribeToken { get; set; }

    public CommonEQ? CommonEQ { get; set; }
    public long? TotalPower { get; set; }
    public CampusCurrencyIncidental? CampusCurrency { get; set; }

    /// <summary>Always sent with the player's own profile. Without them, the game would lose the level of loyalty.</summary>
    public int MyVipPoints { get; set; }

    public int? InvestigateStoneRefillsToday { get; set; }
    public int? ArenaStoneRefillsToday { get; set; }
    public int? ClusterArenaStoneRefillsToday { get; set; }
    public CharacterStoryIncidental? CharacterStory { get; set; }
    public Dictionary<string, int>? CatMilestonesClaimed { get; set; }

    /// <summary>Things without a property of their own, by the category of their <see cref="Belonging"/> and by name.</summary>
    public Dictionary<string, Dictionary<string, long>>? Others { get; set; }

    public void AddUser(UserDataIncidental user) => (Users ??= []).Add(user);

    public void AddGuild(GuildIncidental guild) => (Guilds ??= []).Add(guild);

    public void AddMob(string owner, string modelType, MonsterInstance mob) => Set(Mobs ??= [], owner, modelType, mob);

    public void AddPostCard(string owner, string modelType, PostCardInstance postCard) => Set(PostCards ??= [], owner, modelType, postCard);

    public void AddSpirit(string owner, string id, SpiritInstance spirit) => Set(Spirits ??= [], owner, id, spirit);

    public void AddAccessory(string owner, string id, AccessoryInstance accessory) => Set(Accessories ??= [], owner, id, accessory);

    public void AddSubAccessory(string owner, string id, SubAccessoryInstance subAccessory) => Set(SubAccessories ??= [], owner, id, subAccessory);

    public void AddDeletedThing(string name, string pk, string sk) =>
        (DeletedThings ??= []).Add(new DeletedThingsIncidental { Name = name, PK = pk, SK = sk });

    private static void Set<T>(Dictionary<string, Dictionary<string, T>> items, string owner, string key, T item)
    {
        if (!items.TryGetValue(owner, out var owned))
        {
            items[owner] = owned = [];
        }

        owned[key] = item;
    }
}
