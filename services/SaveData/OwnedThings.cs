using System.Numerics;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>
/// What the player owns, according to the server's last answers. Characters and equipment come one by one and are merged; amounts come whole.
/// </summary>
public sealed class OwnedThings
{
    private readonly Dictionary<Belonging, Dictionary<string, long>> amounts =
        Belonging.All.ToDictionary(static x => x, static _ => new Dictionary<string, long>());

    public Dictionary<string, MonsterInstance> Monsters { get; } = [];
    public Dictionary<string, PostCardInstance> PostCards { get; } = [];
    public Dictionary<string, AccessoryInstance> Accessories { get; } = [];
    public Dictionary<string, SubAccessoryInstance> SubAccessories { get; } = [];
    public Dictionary<string, SpiritInstance> Spirits { get; } = [];

    /// <summary>Pieces of which one is like the other are only counted: those that are free, and all there are.</summary>
    public Dictionary<string, long> CommonAccessories { get; private set; } = [];
    public Dictionary<string, long> CommonSubAccessories { get; private set; } = [];
    public Dictionary<string, long> AllCommonAccessories { get; private set; } = [];
    public Dictionary<string, long> AllCommonSubAccessories { get; private set; } = [];

    public Dictionary<string, long> Awakenings { get; private set; } = [];
    public Dictionary<string, long> AllGems { get; private set; } = [];

    /// <summary>Raised after an answer that contained something of what the player is or owns.</summary>
    public event Action? Received;

    /// <summary>With the tickets that open them.</summary>
    public Dictionary<string, (ChestClient Chest, int Quantity)> Chests { get; } = [];

    public Dictionary<string, long> Gems { get; } = [];

    /// <summary>By shop, then by trade.</summary>
    public Dictionary<string, Dictionary<string, long>> Shops { get; } = [];

    public List<string> Relationships { get; private set; } = [];

    /// <summary>Small things that are just there or not, such as stickers.</summary>
    public HashSet<string> ClientFlags { get; private set; } = [];

    public long PaidStones => AmountsOf(Belonging.Currencies).GetValueOrDefault(Constants.PSTONES);
    public long FreeStones => AmountsOf(Belonging.Currencies).GetValueOrDefault(Constants.FSTONES);
    public long TotalStones => PaidStones + FreeStones;

    private Dictionary<string, long> Tickets => AmountsOf(Belonging.Tickets);

    /// <summary>A chest that nothing locks or whose key is there, or a postcard of the player's choice.</summary>
    public bool CanOpenSomething =>
        Chests.Values.Any(x => string.IsNullOrEmpty(x.Chest.Key) || Tickets.GetValueOrDefault(x.Chest.Key) >= 1)
            || Tickets.GetValueOrDefault(Constants.SELECT_POSTCARD_PACK) > 0;

    /// <summary>By name.</summary>
    public Dictionary<string, long> AmountsOf(Belonging kind) => amounts[kind];

    public ChestClient? GetChest(string chest) => Chests.GetValueOrDefault(chest).Chest;

    /// <summary>None when a character is missing that must not.</summary>
    public Dictionary<string, MonsterInstance>? FindMonsters(IEnumerable<string> types, bool allowMissing, IModelContainerProvider<Monster> models)
    {
        var found = new Dictionary<string, MonsterInstance>();
        foreach (var type in types)
        {
            if (Monsters.TryGetValue(type, out var instance))
            {
                instance.CacheSingleton(models);
                found[type] = instance;
            }
            else if (!allowMissing)
            {
                return null;
            }
        }
        return found;
    }

    internal void TellReceived() => Received?.Invoke();

    public void TakeThings(Incidentals news, string? uid)
    {
        Merge<MonsterInstance, Monster>(news.Mobs, Monsters, uid);
        Merge<PostCardInstance, PostCard>(news.PostCards, PostCards, uid);
        Merge<AccessoryInstance, Accessory>(news.Accessories, Accessories, uid);
        Merge<SubAccessoryInstance, SubAccessory>(news.SubAccessories, SubAccessories, uid);
        Merge<SpiritInstance, Spirit>(news.Spirits, Spirits, uid);

        CommonAccessories = Counts(news.CommonEQ?.CommonAccessories) ?? CommonAccessories;
        CommonSubAccessories = Counts(news.CommonEQ?.CommonSubAccessories) ?? CommonSubAccessories;
        AllCommonAccessories = Counts(news.CommonEQ?.CommonAccessoriesMax) ?? AllCommonAccessories;
        AllCommonSubAccessories = Counts(news.CommonEQ?.CommonSubAccessoriesMax) ?? AllCommonSubAccessories;
    }

    public void TakeAmounts(Incidentals news)
    {
        foreach (var kind in Belonging.All)
            amounts[kind] = kind.In(news) ?? amounts[kind];
        Awakenings = Counts(news.Ownership?.Awks) ?? Awakenings;
        AllGems = Counts(news.Ownership?.TotalGems) ?? AllGems;
        Relationships = news.Ownership?.Relationships?.ToList() ?? Relationships;
        ClientFlags = news.Ownership?.ClientFlags ?? ClientFlags;
        if (news.Chests is not { } chests)
            return;
        Chests.Clear();
        foreach (var entry in chests)
        {
            if (entry.Chest is { } chest)
                Chests[chest.Name] = (chest, entry.Quantity);
        }
    }

    public void Remove(DeletedThingsIncidental thing)
    {
        var key = thing.SK ?? "";
        _ = thing.Name switch
        {
            "MonsterItem" => Monsters.Remove(key),
            "SpiritItem" => Spirits.Remove(key),
            "AccessoryItem" => Accessories.Remove(key),
            "SubAccessoryItem" => SubAccessories.Remove(key),
            "PostCardItem" => PostCards.Remove(key),
            _ => false,
        };
    }

    /// <summary>Returns an action that removes lost things after the next answer: those that the player has now and the answer doesn't contain.</summary>
    public Action<Incidentals> PrepareToForget(string uid)
    {
        Action<Incidentals>[] tables =
        [
            Prepare(Monsters, static x => x.Mobs), Prepare(PostCards, static x => x.PostCards), Prepare(Accessories, static x => x.Accessories),
            Prepare(SubAccessories, static x => x.SubAccessories), Prepare(Spirits, static x => x.Spirits),
        ];
        return news => Array.ForEach(tables, x => x(news));

        Action<Incidentals> Prepare<T>(Dictionary<string, T> owned, Func<Incidentals, Dictionary<string, Dictionary<string, T>>?> told) where T : class
        {
            var before = owned.ToArray();
            return news =>
            {
                var mine = told(news)?.GetValueOrDefault(uid);
                foreach (var (key, thing) in before)
                {
                    if (owned.GetValueOrDefault(key) == thing && mine?.ContainsKey(key) != true)
                        owned.Remove(key);
                }
            };
        }
    }

    private static void Merge<T, M>(Dictionary<string, Dictionary<string, T>>? news, Dictionary<string, T> owned, string? uid)
        where T : IModelInstance<M> where M : Model
    {
        if (uid is null || news?.GetValueOrDefault(uid) is not { } mine)
            return;
        foreach (var (key, instance) in mine)
        {
            if (owned.TryGetValue(key, out var former))
                instance.ModelSingleton ??= former.ModelSingleton;
            owned[key] = instance;
        }
    }

    private static Dictionary<string, long>? Counts<T>(Dictionary<string, T>? counts) where T : INumber<T> =>
        counts?.ToDictionary(static x => x.Key, static x => long.CreateChecked(x.Value));
}
