/*
 * Computes the stats of a perfume or brooch and carries its upgrades. The type in the content
 * record decides which attack and defence it raises, and the base stat, flat addition and scalar
 * are worked out by separate methods from the preset and the research levels. SubAccessory is left
 * out of the JSON and has to be filled by a CacheSingleton method after loading, since the type
 * can't be known before. ApplyChange tests the track limit before anything is raised.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

public sealed partial class SubAccessoryInstance
    : CommonEquipable, IModelInstance<SubAccessory>, IContentEquality<SubAccessoryInstance>, IShallowClonable<SubAccessoryInstance>
{
    public const int MAX_SUBACCESSORY_SLOTS = 2;

    public string ID { get; set; } = null!;

    [JsonIgnore]
    public SubAccessory? SubAccessory { get; set; }

    [JsonIgnore]
    public SubAccessory? ModelSingleton { get => SubAccessory; set => SubAccessory = value; }

    [JsonIgnore]
    public override BattleStats ArcaneBattleStat => IsPerfume ? BattleStats.PDef : BattleStats.MDef;

    [JsonIgnore]
    public override BattleStats HistoryBattleStat => IsPerfume ? BattleStats.PAtk : BattleStats.MAtk;

    /// <summary>
    /// Replaces the base class's history bonus with 1.5 % per level, so level 4 gives 0.06.
    /// </summary>
    public override float HistoryScalar => HistoryLevel * 0.015f;

    [JsonIgnore]
    public override IEquipableModel? EquipableModel => SubAccessory;

    /// <summary>
    /// False while no record is loaded, in which case the item counts with MDef and MAtk.
    /// </summary>
    private bool IsPerfume => SubAccessory?.Type == SubAccessoryType.Perf;

    public float CalculateBaseStat(IBattleStatPresetProvider provider, BattleStats stat) =>
        WithGems(provider, stat, GetStatPreset(provider).BaseStat);

    public override float CalculateDerivedStatAddition(IBattleStatPresetProvider provider, BattleStats stat)
    {
        // Just the item's own two stats take StatTwo, scaled by peculiarity rank: 100 at a scalar
        // of 1.03 gives 103. Other stats go on with 0 instead of returning early, so that WithGems
        // still handles them.
        var value = stat == ArcaneBattleStat || stat == HistoryBattleStat
            ? GetStatPreset(provider).StatTwo * PeculiarityRankScalar()
            : 0f;
        return WithGems(provider, stat, value);
    }

    public float CalculateDerivedStatScalar(BattleStats stat)
    {
        // The two stats differ for both kinds of item, so the order of these tests doesn't matter.
        if (stat == ArcaneBattleStat) return ArcaneScalar;
        return stat == HistoryBattleStat ? HistoryScalar : 0f;
    }

    public void CacheSingleton(IModelContainerProvider<SubAccessory> provider) => SubAccessory = provider.Get(ModelType);

    public void CacheSingleton(SubAccessory? model) => SubAccessory = model;

    public override void CacheSingletonIfNeeded(IModelMultiContainerProvider catalogues)
    {
        if (!string.IsNullOrEmpty(ModelType) && SubAccessory?.Name != ModelType) CacheSingleton(catalogues.GetProvider<SubAccessory>());
    }

    public override void CopyTo(CommonEquipable target)
    {
        // The base part is copied for whatever target is given; ID and record follow only for
        // another sub accessory.
        base.CopyTo(target);
        if (target is not SubAccessoryInstance accessory) return;

        accessory.ID = ID;
        accessory.SubAccessory = SubAccessory;
    }

    public SubAccessoryInstance Copy()
    {
        var copy = new SubAccessoryInstance();
        CopyTo(copy);
        return copy;
    }

    public SubAccessoryInstance ShallowClone() => (SubAccessoryInstance)MemberwiseClone();

    /// <summary>
    /// The content record isn't compared, so a loaded and an unloaded instance can be equal.
    /// </summary>
    public bool ContentsAreEqual(SubAccessoryInstance? other) =>
        other != null
        && HistoryLevel == other.HistoryLevel
        && ArcaneLevel == other.ArcaneLevel
        && PeculiarityRank == other.PeculiarityRank
        && ID == other.ID
        && TrackAndGemsAreEqual(other);

    public CollectionSnapshotSubAccessory GenSnapshot(string id) => new() { Type = ModelType, ID = id };
}
