using System.Globalization;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's belongings, and the methods that change them.</summary>
public sealed partial class Player(string uid, World world, WorldContent content, long now)
{
    private const long SecondsOfInterest = 14 * Constants.SECONDS_IN_DAY;

    private UserDataIncidental? profile;

    public string Uid { get; } = world.See<UserDataIncidental>(uid) is not null ? uid : throw new KeyNotFoundException($"There is no player {uid}.");

    /// <summary>The public profile. Call <see cref="Save"/> after a change.</summary>
    public UserDataIncidental Profile => profile ??= world.Find<UserDataIncidental>(Uid)!;

    /// <summary>The profile without a copy, only for reading.</summary>
    public UserDataIncidental ProfileSeen => world.See<UserDataIncidental>(Uid)!;

    public PlayerRecord Record => world.Get<PlayerRecord>(Uid);
    public int Rank => Tables.HeroLevel(ProfileSeen.Exp);

    /// <summary>Whether the player was here lately. Neighbours follow and attack only those.</summary>
    public bool StillPlays => ProfileSeen.LastLogin > now - SecondsOfInterest;
    public int VipLevel => CommonUtils.VIPLevel(RecordSeen.VipPoints);

    /// <summary>The amounts of this moment.</summary>
    public Refills Refills
    {
        get
        {
            var refills = world.Get<Refills>(Uid);
            // After a damaged record, everything is full.
            if (refills.Progress.Count == 0)
                refills.Fill(content.Refills, now, content.NextDayOn(ProfileSeen.Shard, now));
            refills.BringUpTo(now);
            return refills;
        }
    }

    public Mailbox Mailbox => world.Get<Mailbox>(Uid);

    /// <summary>The player's house.</summary>
    public GuildIncidental? House =>
        Profile.Gid is { } id && world.Find<GuildIncidental>(id) is { } house && house.Members?.ContainsKey(Uid) == true ? house : null;

    /// <summary>The same without a copy, only for reading.</summary>
    public GuildIncidental? HouseSeen =>
        ProfileSeen.Gid is { } id && world.See<GuildIncidental>(id) is { } house && house.Members?.ContainsKey(Uid) == true ? house : null;

    public Friendships Friendships => world.Get<Friendships>(Uid);

    /// <summary>The cats of the house that the player has seen.</summary>
    public CatDiary Cats => CatDiary.Of(Uid, world);

    public void Save() => world.Store(Uid, Profile);

    public void SaveRecord() => world.Store(Uid, Record);

    public long Amount(Stock stock, string name) => TableSeen(stock).GetValueOrDefault(name);

    public Counts Table(Stock stock) => world.Get<Counts>(Uid, stock.ToString());

    public Counts TableSeen(Stock stock) => Seen<Counts>(stock.ToString());

    /// <summary>A record of the player without a copy, only for reading. Returns a new one if there is none yet.</summary>
    public T Seen<T>(string key = "")
        where T : class, new() => world.See<T>(Uid, key) ?? new();

    /// <summary>Adds to a stock. A negative amount takes from it, and is refused if there is too little.</summary>
    public void Add(Stock stock, string name, long amount)
    {
        if (amount == 0)
            return;
        var table = Table(stock);
        var left = checked(table.GetValueOrDefault(name) + amount);
        if (left < 0)
            throw new Refusal(stock == Stock.Tickets ? APIExceptionConstants.NOT_ENOUGH_TICKETS : APIExceptionConstants.NOT_ENOUGH_CURRENCY);
        if (left == 0)
            table.Remove(name);
        else
            table[name] = left;
        world.Store(Uid, table, stock.ToString());
    }

    /// <summary>Pays a price, or refuses the call if something is missing.</summary>
    public void Pay(PackagePayout price)
    {
        FirstRoll.End(Uid, world);
        foreach (var kind in Belonging.All)
        {
            foreach (var (name, amount) in kind.In(price))
                Pay(kind, name, amount);
        }
    }

    public void Receive(PackagePayout rewards)
    {
        foreach (var kind in Belonging.All)
        {
            foreach (var (name, amount) in kind.In(rewards))
                Receive(kind, name, amount);
        }
        rewards.Mobs?.ForEach(ReceiveCharacter);
        rewards.PostCards?.ForEach(ReceivePostCard);
        rewards.Accessories?.ForEach(ReceiveAccessory);
        rewards.SubAccessories?.ForEach(ReceiveSubAccessory);
        foreach (var name in rewards.Spirits ?? [])
        {
            var id = CreateId();
            world.Store(Uid, new SpiritInstance { ModelType = name, ID = id }, id);
        }
        ReceiveFame(rewards.Fame);
        ReceiveCapital(rewards.Capital);
        if (rewards.ClientFlags is { } flags)
        {
            Record.ClientFlags.UnionWith(flags);
            SaveRecord();
        }
    }

    /// <summary>The bonus of all completed relationships for every character.</summary>
    public RelationshipBuffs RelationshipBuffs => RelationshipBook.BuffsOf(RecordSeen.Relationships, content);

    /// <summary>The chest with the ticket that opens it.</summary>
    public ChestClient ChestOf(string name) => content.Chests.GetValueOrDefault(name) ?? new() { Name = name };

    /// <summary>The power of each character after the last commit.</summary>
    public IReadOnlyDictionary<string, long> Powers => (world.See<Powers>(Uid) ?? Server.Powers.Reckon(null, "", [], this, world)).Characters;

    public long TotalPower() => Powers.Values.Sum();

    /// <summary>Everything besides the character that its power depends on, and the version of the rules.</summary>
    internal string BasisOfPowers =>
        string.Create(CultureInfo.InvariantCulture, $"{Rank} {RecordSeen.Relationships.Count} {CampusStatBonus} {content.Edition}");

    public PlayerRecord RecordSeen => Seen<PlayerRecord>();

    public long PowerOf(MonsterInstance character) => PowerOf(character, RelationshipBuffs, CampusStatBonus);

    private long PowerOf(MonsterInstance character, RelationshipBuffs buffs, float campus)
    {
        character.CacheAllSingletonsIfNeeded(content.Catalogues);
        return character.Power(Rank, content.Catalogues.BattleStatsProvider, buffs, 0, campus);
    }

    /// <summary>Whether the player has this character or postcard.</summary>
    public bool Owns(string name) =>
        world.See<MonsterInstance>(Uid, name) is not null || world.See<PostCardInstance>(Uid, name) is not null
        || world.SeeAll<MonsterInstance>(Uid).Values.Any(x => x.PostCard?.ModelType == name);

    private void Pay(Belonging kind, string name, long amount)
    {
        if (kind == Belonging.Currencies)
            PayCurrency(name, amount);
        else if (kind == Belonging.Tickets && SharedStock.IsSpecificHammer(name))
            TakeShared(Stock.Tickets, name, amount, Stock.Tickets, Constants.HAMMER_SSR);
        else if (kind == Belonging.MaestroBrushTokens)
            TakeShared(Stock.MaestroBrushTokens, name, amount, Stock.ImproveItems, SharedStock.MaestroBrush);
        else
            Take(kind, name, amount);
        if (kind == Belonging.FreeGems)
            Take(Stock.TotalGems, name, amount);
    }

    private void Receive(Belonging kind, string name, long amount)
    {
        Add(kind, name, amount);
        if (kind == Belonging.FreeGems)
            Add(Stock.TotalGems, name, amount);
    }

    /// <summary>Adds fame to the player's house, if there is one.</summary>
    private void ReceiveFame(int fame)
    {
        if (fame == 0 || Profile.Gid is not { } gid || world.Find<GuildIncidental>(gid) is not { } house
            || house.Members?.GetValueOrDefault(Uid) is not { } member)
        {
            return;
        }
        member.Fame += fame;
        world.Store(gid, house);
        HouseFame.Earn(gid, Profile.Shard, fame, world);
    }

    /// <summary>Adds a character or postcard. If the player has it already, it becomes a token that awakens it.</summary>
    private void ReceiveCharacter(string name)
    {
        if (world.See<MonsterInstance>(Uid, name) is not null)
        {
            Add(Stock.AwkTokens, name, 1);
            return;
        }
        world.Store(Uid, new MonsterInstance { ModelType = name }, name);
        Record.CharactersEver++;
        SaveRecord();
    }

    private void ReceivePostCard(string name)
    {
        // A postcard that is worn is stored with its character.
        if (world.See<PostCardInstance>(Uid, name) is not null || world.SeeAll<MonsterInstance>(Uid).Values.Any(x => x.PostCard?.ModelType == name))
        {
            Add(Stock.AwkTokens, name, 1);
            return;
        }
        world.Store(Uid, new PostCardInstance { ModelType = name }, name);
        Record.PostcardsEver++;
        SaveRecord();
    }

    private void ReceiveAccessory(string name)
    {
        if (content.Catalogues.Get<Accessory>(name) is { Rarity: < AccessoryRarity.R })
        {
            Add(Stock.CommonAccessories, name, 1);
            Add(Stock.CommonAccessoriesMax, name, 1);
        }
        else
        {
            var id = CreateId();
            world.Store(Uid, new AccessoryInstance { ModelType = name, ID = id }, id);
        }
    }

    private void ReceiveSubAccessory(string name)
    {
        if (content.Catalogues.Get<SubAccessory>(name) is { Rarity: < AccessoryRarity.R })
        {
            Add(Stock.CommonSubAccessories, name, 1);
            Add(Stock.CommonSubAccessoriesMax, name, 1);
        }
        else
        {
            var id = CreateId();
            world.Store(Uid, new SubAccessoryInstance { ModelType = name, ID = id }, id);
        }
    }

    /// <summary>Takes stones. The free ones are used first.</summary>
    private void PayCurrency(string name, long amount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(amount);
        if (name is Constants.FSTONES or Constants.TOTAL_STONES)
        {
            var free = Math.Min(amount, Amount(Stock.Currencies, Constants.FSTONES));
            Add(Stock.Currencies, Constants.FSTONES, -free);
            Add(Stock.Currencies, Constants.PSTONES, free - amount);
        }
        else
        {
            Add(Stock.Currencies, name, -amount);
        }
        if (amount > 0 && name is (Constants.FSTONES or Constants.PSTONES or Constants.TOTAL_STONES))
            StonesSpent(amount);
    }

    /// <summary>Each stone spent is a point of loyalty. Storing the profile sends them to the game.</summary>
    private void StonesSpent(long amount)
    {
        Did(Deed.SpendStones, amount);
        Record.VipPoints = (int)Math.Min(Record.VipPoints + amount, int.MaxValue);
        SaveRecord();
        Save();
    }

    private void Take(Stock stock, string name, long amount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(amount);
        Add(stock, name, -amount);
    }

    /// <summary>Takes from the specific stock first, as the game shows it.</summary>
    private void TakeShared(Stock stock, string name, long amount, Stock generalStock, string general)
    {
        var own = Math.Min(amount, Amount(stock, name));
        Take(stock, name, own);
        Take(generalStock, general, amount - own);
    }

    internal static string CreateId() => Guid.NewGuid().ToString("N");
}
