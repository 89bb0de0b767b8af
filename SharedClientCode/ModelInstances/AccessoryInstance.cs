/*
 * Holds one main accessory of a player and works out what it adds to its wearer's stats. The
 * content record must be cached before a stat is asked for, because it names the upgrade track.
 * MonsterInstance then adds the base stat and the derived addition, and sums the scalar into its
 * multiplier. Copy and ShallowClone both share the gem list.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

public sealed partial class AccessoryInstance
    : CommonEquipable, IModelInstance<Accessory>, IContentEquality<AccessoryInstance>, IShallowClonable<AccessoryInstance>
{
    public string ID { get; set; } = null!;

    [JsonIgnore]
    public Accessory? Accessory { get; set; }

    [JsonIgnore]
    public Accessory? ModelSingleton { get => Accessory; set => Accessory = value; }

    [JsonIgnore]
    public override BattleStats ArcaneBattleStat => BattleStats.HP;

    [JsonIgnore]
    public override BattleStats HistoryBattleStat => BattleStats.HP;

    [JsonIgnore]
    public override IEquipableModel? EquipableModel => Accessory;

    /// <summary>
    /// The preset's one BaseStat goes to whichever stat is asked for; only the gems tell the stats
    /// apart.
    /// </summary>
    public float CalculateBaseStat(IBattleStatPresetProvider provider, BattleStats stat) =>
        WithGems(provider, stat, GetStatPreset(provider).BaseStat);

    /// <summary>
    /// Both kinds of research raise HP, so their shares add up: arcane level 10 and history level
    /// 20 give 0.15 + 0.15 = 0.3 for HP, and 0 for other stats.
    /// </summary>
    public float CalculateDerivedStatScalar(BattleStats stat)
    {
        var scalar = stat == ArcaneBattleStat ? ArcaneScalar : 0f;
        if (stat == HistoryBattleStat) scalar += HistoryScalar;
        return scalar;
    }

    public void CacheSingleton(IModelContainerProvider<Accessory> provider) => Accessory = provider.Get(ModelType);

    public void CacheSingleton(Accessory? model) => Accessory = model;

    public override void CacheSingletonIfNeeded(IModelMultiContainerProvider catalogues)
    {
        // A record of another name is stale, as after a change of ModelType, and is looked up
        // again.
        if (!string.IsNullOrEmpty(ModelType) && Accessory?.Name != ModelType) CacheSingleton(catalogues.GetProvider<Accessory>());
    }

    public override void CopyTo(CommonEquipable target)
    {
        base.CopyTo(target);
        // Another kind of piece has received just the research from the base method.
        if (target is not AccessoryInstance accessory) return;

        accessory.ID = ID;
        accessory.Accessory = Accessory;
    }

    public AccessoryInstance Copy()
    {
        var copy = new AccessoryInstance();
        CopyTo(copy);
        return copy;
    }

    public AccessoryInstance ShallowClone() => (AccessoryInstance)MemberwiseClone();

    /// <summary>Research doesn't count.</summary>
    public bool ContentsAreEqual(AccessoryInstance? other) => other != null && ID == other.ID && TrackAndGemsAreEqual(other);

    public CollectionSnapshotAccessory GenSnapshot(string id) => new() { Type = ModelType, ID = id };
}
