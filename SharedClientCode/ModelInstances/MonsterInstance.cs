/*
 * Keeps the progress and equipment of one character, with the means to load, copy and compare it.
 * Content records are named by ModelType and not serialized, so a caching method has to run after
 * loading and before stats are asked for. The caching methods pass the request on to each worn
 * piece. Copies differ in depth: ShallowClone shares even the slot arrays, while Copy has its own
 * arrays with the same pieces in them.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

/// <summary>A character that a player owns, with its progress and what it wears.</summary>
public sealed partial class MonsterInstance
    : IModelInstance<Monster>, IContentEquality<MonsterInstance>, IShallowClonable<MonsterInstance>
{
    public const int MAX_SPIRITS = 3;
    public const int MAX_SUB_ACCESSORIES = 2;
    public const int MAX_GEMS_IN_ANYTHING = 3;

    /// <summary>
    /// The copy constructor below would otherwise leave the class without this one, which
    /// GetMaxedMonsterInstance uses.
    /// </summary>
    public MonsterInstance()
    {
    }

    /// <summary>Shares the equipment, but not the slots that hold it.</summary>
    public MonsterInstance(MonsterInstance other)
    {
        // A new progress property has to be added here and in ContentsAreEqual, or copies lose it
        // and comparisons miss it.
        Xp = other.Xp;
        LimitBreak = other.LimitBreak;
        Potential = other.Potential;
        Awakening = other.Awakening;
        AffinityLevel = other.AffinityLevel;
        PostCard = other.PostCard;
        MainAccessory = other.MainAccessory;
        SubAccessories = other.SubAccessories?.ToArray();
        Spirit = other.Spirit?.ToArray();
        ModelType = other.ModelType;
        Monster = other.Monster;
    }

    /// <summary>
    /// The level isn't stored; Tables.CharLevel derives it from this.
    /// </summary>
    public long Xp { get; set; }
    public int LimitBreak { get; set; }
    /// <summary>
    /// Its maximum grows with the player's rank above 60, see CurrentMaxPotential.
    /// </summary>
    public long Potential { get; set; }
    public int Awakening { get; set; }
    public int AffinityLevel { get; set; }
    public PostCardInstance? PostCard { get; set; }
    public AccessoryInstance? MainAccessory { get; set; }

    /// <summary>Two slots, which may be empty.</summary>
    public SubAccessoryInstance?[]? SubAccessories { get; set; }

    /// <summary>Three slots, which may be empty.</summary>
    public SpiritInstance?[]? Spirit { get; set; }

    /// <summary>Key of the character's content record.</summary>
    public string ModelType { get; set; } = null!;

    [JsonIgnore]
    public Monster? Monster { get; set; }

    [JsonIgnore]
    public Monster? ModelSingleton { get => Monster; set => Monster = value; }

    /// <summary>
    /// The main accessory and the postcard count only with a ModelType; for a sub-accessory a
    /// filled slot is enough.
    /// </summary>
    public bool HoldsEquipments =>
        !string.IsNullOrEmpty(MainAccessory?.ModelType)
        || !string.IsNullOrEmpty(PostCard?.ModelType)
        || HoldsAny(SubAccessories, MAX_SUB_ACCESSORIES);

    public bool HoldsSpirits => HoldsAny(Spirit, MAX_SPIRITS);

    public bool HoldsThings => HoldsEquipments || HoldsSpirits;

    /// <summary>A character with all the training there is, and no equipment.</summary>
    public static MonsterInstance GetMaxedMonsterInstance(Monster monster)
    {
        var limitBreaks = Tables.MaxLimitBreaks(monster.Rarity);
        var maxed = new MonsterInstance
        {
            Monster = monster,
            ModelType = monster.Name,
            LimitBreak = limitBreaks,
            Xp = Tables.CharXpAtLevel(Tables.MaxCharacterLevel(limitBreaks)),
            Awakening = Tables.MAX_AWAKENING,
        };
        // Comes last, because the maximum is read from the content record that has just been set.
        maxed.Potential = maxed.CurrentMaxPotential(Tables.MAX_RANK);
        return maxed;
    }

    public static MonsterInstance GetMaxedMonsterInstance(string type, IModelMultiContainerProvider catalogues) =>
        GetMaxedMonsterInstance(
            catalogues.GetProvider<Monster>().Get(type) ?? throw new ArgumentException($"There is no character \"{type}\"."));

    public void CacheSingleton(IModelContainerProvider<Monster> provider) => Monster = provider.Get(ModelType);

    public void CacheSingleton(Monster? model) => Monster = model;

    /// <summary>
    /// Asks every worn piece to look its record up again, cached or not.
    /// </summary>
    public void CacheEquippedSingletons(
        IModelContainerProvider<PostCard> postCards,
        IModelContainerProvider<Accessory> accessories,
        IModelContainerProvider<SubAccessory> subAccessories,
        IModelContainerProvider<Spirit> spirits)
    {
        PostCard?.CacheSingleton(postCards);
        foreach (var accessory in SubAccessories ?? []) accessory?.CacheSingleton(subAccessories);
        MainAccessory?.CacheSingleton(accessories);
        foreach (var spirit in Spirit ?? []) spirit?.CacheSingleton(spirits);
    }

    /// <summary>
    /// Notices just missing records, not one that belongs to another ModelType.
    /// </summary>
    public bool NeedsCacheEquippedSingletons() =>
        NeedsRecord(PostCard, PostCard?.ModelType)
        || NeedsRecord(MainAccessory, MainAccessory?.ModelType)
        || Array.Exists(SubAccessories ?? [], accessory => NeedsRecord(accessory, accessory?.ModelType))
        || Array.Exists(Spirit ?? [], spirit => NeedsRecord(spirit, spirit?.ModelType));

    /// <returns>Whether anything was missing.</returns>
    public bool CacheEquippedSingletonsIfNeeded(
        IModelContainerProvider<PostCard> postCards,
        IModelContainerProvider<Accessory> accessories,
        IModelContainerProvider<SubAccessory> subAccessories,
        IModelContainerProvider<Spirit> spirits)
    {
        var wasMissing = false;
        Find(PostCard, PostCard?.ModelType, postCards);
        Find(MainAccessory, MainAccessory?.ModelType, accessories);
        foreach (var accessory in SubAccessories ?? []) Find(accessory, accessory?.ModelType, subAccessories);
        foreach (var spirit in Spirit ?? []) Find(spirit, spirit?.ModelType, spirits);
        return wasMissing;

        // NeedsRecord is true only for an item that exists, hence the "!" below. The flag tells
        // that a record was missing before, even if the lookup finds none.
        void Find<T>(IModelInstance<T>? item, string? type, IModelContainerProvider<T> records)
            where T : Model
        {
            if (!NeedsRecord(item, type)) return;

            item!.CacheSingleton(records);
            wasMissing = true;
        }
    }

    /// <summary>
    /// Goes further than the check for missing records: it also replaces a character record whose
    /// name no longer matches ModelType, as after a change of type.
    /// </summary>
    public void CacheAllSingletonsIfNeeded(IModelMultiContainerProvider catalogues)
    {
        if (Monster == null || Monster.Name != ModelType) CacheSingleton(catalogues.GetProvider<Monster>());

        PostCard?.CacheSingletonIfNeeded(catalogues);
        MainAccessory?.CacheSingletonIfNeeded(catalogues);
        foreach (var accessory in SubAccessories ?? []) accessory?.CacheSingletonIfNeeded(catalogues);
        foreach (var spirit in Spirit ?? []) spirit?.CacheSingletonIfNeeded(catalogues);
    }

    public MonsterInstance Copy() => new(this);

    /// <summary>
    /// Shares the slot arrays too, so putting a piece in a slot of the clone changes both.
    /// DeepClone starts from this and replaces them.
    /// </summary>
    public MonsterInstance ShallowClone() => (MonsterInstance)MemberwiseClone();

    /// <summary>
    /// Plain values are compared before equipment, which takes more work. Cached records don't
    /// count, and an empty slot equals only an empty slot at the same index.
    /// </summary>
    public bool ContentsAreEqual(MonsterInstance? other) =>
        other != null
        && Xp == other.Xp
        && LimitBreak == other.LimitBreak
        && Potential == other.Potential
        && Awakening == other.Awakening
        && AffinityLevel == other.AffinityLevel
        && ModelType == other.ModelType
        && ContentEquality.ContentEqualityCheck(PostCard, other.PostCard)
        && ContentEquality.ContentEqualityCollectionAreEqual(Spirit, other.Spirit)
        && ContentEquality.ContentEqualityCollectionAreEqual(SubAccessories, other.SubAccessories)
        && ContentEquality.ContentEqualityCheck(MainAccessory, other.MainAccessory);

    public CollectionSnapshotMob GenSnapshot(string type) => new() { Type = type, Awk = Awakening };

    private static bool NeedsRecord<T>(IModelInstance<T>? item, string? type)
        where T : Model =>
        item is { ModelSingleton: null } && type != null;

    /// <summary>
    /// Looks at the first count slots only, and at none when the array is missing: with a count of
    /// 2, a piece at index 2 goes unnoticed.
    /// </summary>
    private static bool HoldsAny(object?[]? slots, int count)
    {
        for (var i = 0; i < Math.Min(count, slots?.Length ?? 0); i++)
        {
            if (slots![i] != null) return true;
        }

        return false;
    }
}
