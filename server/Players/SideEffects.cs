using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Adds to an answer what the call has changed of the player's things. Handlers don't fill <see cref="Incidentals"/> for that. Tables are sent
/// whole, and other records one by one.
/// </summary>
internal static class SideEffects
{
    /// <summary>The kinds of records that answers contain, by the names of their types.</summary>
    public static IReadOnlyDictionary<string, ToldKind> Kinds { get; } = new[]
    {
        ToldKind.Of<MonsterInstance>(static (x, key, player, news) => news.AddMob(player.Uid, key, x)),
        ToldKind.Of<PostCardInstance>(static (x, key, player, news) => news.AddPostCard(player.Uid, key, x)),
        ToldKind.Of<AccessoryInstance>(static (x, key, player, news) => news.AddAccessory(player.Uid, key, x)),
        ToldKind.Of<SubAccessoryInstance>(static (x, key, player, news) => news.AddSubAccessory(player.Uid, key, x)),
        ToldKind.Of<SpiritInstance>(static (x, key, player, news) => news.AddSpirit(player.Uid, key, x)),
        ToldKind.Of<Counts>(static (x, key, player, news) => TellTable(player, key, x, news)),
        ToldKind.Of<Refills>(static (x, _, _, news) => TellRefills(x, news)),
        ToldKind.Of<PlayerRecord>(static (x, _, player, news) =>
        {
            TellOwnership(player, news);
            news.CharacterStory ??= new() { AffinityRewardClaims = x.AffinityRewardClaims, StoryProgress = x.StoryProgress };
        }),
        ToldKind.Of<PlatoonsIncidental>(static (x, _, _, news) => news.Platoons = x),
        ToldKind.Of<Mailbox>(static (x, _, _, news) => news.Mailbox = x.Letters),
        // Empty lists are sent, too: they empty the game's own.
        ToldKind.Of<Friendships>(static (x, _, _, news) => (news.Friends, news.FriendRequests) = (x.Friends, x.Requests)),
        ToldKind.Of<ClientCampus>(static (x, _, _, news) =>
            news.CampusCurrency = new() { Capital = x.Capital, CapitalIndex = x.CapitalIndex,
                Inspiration = x.Inspiration, InspirationIndex = x.InspirationIndex }),
        ToldKind.Of<CatDiary>(static (x, _, player, news) =>
        {
            TellOwnership(player, news);
            (news.CatMilestones, news.CatMilestonesClaimed) = (x.Visits, x.Claimed);
        }),
        ToldKind.Of<UserDataIncidental>(static (x, _, player, news) =>
        {
            if (news.Users?.Contains(x) != true)
                news.AddUser(x);
            news.MyVipPoints = player.RecordSeen.VipPoints;
        }),
    }.ToDictionary(static x => x.Name);

    public static void TellChanges(World world, Player player, Incidentals news)
    {
        foreach (var (owner, kind, key, value) in world.Changes.ToArray())
        {
            if (owner != player.Uid)
                continue;
            if (value is not null)
                Tell(player, key, value, news);
            else if (kind.EndsWith("Instance", StringComparison.Ordinal))
                news.AddDeletedThing(NameOf(kind), $"User#{owner}", key);
        }
        foreach (var (uid, house) in world.HousesMentioned)
        {
            if (uid == player.Uid)
                TellHouse(player, house, news);
        }
        // The player's rank, relationships and campus are part of every character's power.
        if (news.Mobs is not null || news.Users is not null || news.CampusCurrency is not null || world.HasChanged(player.Uid, nameof(PlayerRecord)))
            news.TotalPower = player.TotalPower();
        if (world.Changes.Any(x => x.Owner == player.Uid && IsCountedByMissions(x.Kind, x.Key)))
            news.Missions = player.Missions.Describe();
    }

    private static bool IsCountedByMissions(string kind, string key) => kind switch
    {
        nameof(Tally) or nameof(MissionClaims) or nameof(MonsterInstance) or nameof(SpiritInstance)
            or nameof(PlayerRecord) or nameof(UserDataIncidental) => true,
        nameof(Counts) => key == nameof(Stock.TotalGems),
        _ => false,
    };

    /// <summary>Adds all tables, but no characters or equipment.</summary>
    public static void TellTables(Player player, Incidentals news)
    {
        Tell(player, "", player.ProfileSeen, news);
        Tell(player, "", player.RecordSeen, news);
        Tell(player, "", player.Refills, news);
        Tell(player, "", player.Seen<PlatoonsIncidental>(), news);
        Tell(player, "", player.Seen<Mailbox>(), news);
        foreach (var stock in Stock.All)
            Tell(player, stock.ToString(), player.TableSeen(stock), news);
        Tell(player, "", player.Seen<Friendships>(), news);
        Tell(player, "", player.Seen<CatDiary>(), news);
        if (player.ProfileSeen.Gid is { } house)
            TellHouse(player, house, news);
        news.TotalPower = player.TotalPower();
    }

    public static void TellCollection(World world, Player player, Incidentals news)
    {
        TellAll<MonsterInstance>(world, player, news);
        TellAll<PostCardInstance>(world, player, news);
        TellAll<AccessoryInstance>(world, player, news);
        TellAll<SubAccessoryInstance>(world, player, news);
        TellAll<SpiritInstance>(world, player, news);
        TellCommonEquipment(player, news);
    }

    private static void TellAll<T>(World world, Player player, Incidentals news)
        where T : class
    {
        foreach (var (key, value) in world.All<T>(player.Uid))
            Tell(player, key, value, news);
    }

    private static void Tell(Player player, string key, object value, Incidentals news)
    {
        if (Kinds.TryGetValue(value.GetType().Name, out var kind))
            kind.Tell(value, key, player, news);
    }

    private static void TellHouse(Player player, string id, Incidentals news)
    {
        if (player.HouseSeen is { } house && house.Gid == id)
            news.AddGuild(house);
        else if (player.ProfileSeen.Gid is null)
            news.AddDeletedThing("GuildItem", $"User#{player.Uid}", id);
    }

    private static void TellTable(Player player, string stock, Counts table, Incidentals news)
    {
        if (Belonging.All.FirstOrDefault(x => x.Category == stock)?.Tell(news, table) == true)
            return;
        if (stock == Belonging.Chests.Category)
            news.Chests = [.. table.Select(x => new ChestsIncidentals { Chest = player.ChestOf(x.Key), Quantity = (int)x.Value })];
        else if (stock.StartsWith("Common", StringComparison.Ordinal))
            TellCommonEquipment(player, news);
        else
            TellOwnership(player, news);
    }

    /// <summary>Always sent whole, because two of its numbers can't be left out.</summary>
    public static void TellOwnership(Player player, Incidentals news) => news.Ownership ??= new()
    {
        Awks = Narrow(player.TableSeen(Stock.Awks)),
        FreeGems = Narrow(player.TableSeen(Stock.FreeGems)),
        TotalGems = Narrow(player.TableSeen(Stock.TotalGems)),
        CharacterAffinity = Narrow(player.TableSeen(Stock.CharacterAffinity)),
        CatsBountied = player.Seen<CatDiary>().Bounties,
        Relationships = player.RecordSeen.Relationships,
        ClientFlags = player.RecordSeen.ClientFlags,
        CharactersEver = player.RecordSeen.CharactersEver,
        PostcardsEver = player.RecordSeen.PostcardsEver,
    };

    private static void TellCommonEquipment(Player player, Incidentals news) => news.CommonEQ ??= new()
    {
        CommonAccessories = Narrow(player.TableSeen(Stock.CommonAccessories)),
        CommonAccessoriesMax = Narrow(player.TableSeen(Stock.CommonAccessoriesMax)),
        CommonSubAccessories = Narrow(player.TableSeen(Stock.CommonSubAccessories)),
        CommonSubAccessoriesMax = Narrow(player.TableSeen(Stock.CommonSubAccessoriesMax)),
    };

    private static void TellRefills(Refills refills, Incidentals news)
    {
        CurrencyOf(news).Refillables = refills.Progress;
        news.ArenaStoneRefillsToday = refills.StoneRefillsToday.GetValueOrDefault(RefillableCurrency.Arena);
        news.ClusterArenaStoneRefillsToday = refills.StoneRefillsToday.GetValueOrDefault(RefillableCurrency.ClusterArena);
        news.InvestigateStoneRefillsToday = refills.StoneRefillsToday.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);
    }

    private static CurrencyIncidental CurrencyOf(Incidentals news) => news.Currency ??= new();

    private static Dictionary<string, int> Narrow(Counts table) => table.ToDictionary(x => x.Key, x => (int)Math.Min(x.Value, int.MaxValue));

    private static string NameOf(string kind) => kind.Replace("Instance", "Item", StringComparison.Ordinal);
}
