/*
 * Holds a player's spirit and works out what it adds to the one stat its content record names. The
 * level isn't stored: it is derived from Xp and rarity whenever the flat bonus is needed. Spirit
 * is left out of the JSON, so a CacheSingleton method must fill it before the stat methods are
 * called, or they throw.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

/// <summary>A guardian spirit: it raises one stat.</summary>
public sealed class SpiritInstance : IModelInstance<Spirit>, IContentEquality<SpiritInstance>, IShallowClonable<SpiritInstance>
{
    public const int MAX_SPIRITS_SLOTS = 3;

    public long Xp { get; set; }
    public string ModelType { get; set; } = null!;
    public string ID { get; set; } = null!;

    [JsonIgnore]
    public Spirit? Spirit { get; set; }

    [JsonIgnore]
    public Spirit? ModelSingleton { get => Spirit; set => Spirit = value; }

    /// <summary>What another spirit gains from this one.</summary>
    [JsonIgnore]
    public long XpToMerge => Xp != 0 ? Xp : Record.Rarity.GetMergeXp();

    private Spirit Record =>
        Spirit ?? throw new InvalidOperationException($"The spirit \"{ModelType}\" has no content record.");

    public float CalculateDerivedStatAddition(IBattleStatPresetProvider provider, BattleStats stat)
    {
        // Reading Record first means that a missing record throws even for a stat the spirit
        // doesn't raise.
        if (stat != Record.Stat) return 0f;

        var preset = provider.GetSpiritItemPreset(Record.Rarity);
        var level = Tables.SpiritLevel(Xp, Record.Rarity);
        // The preset's amount is scaled by the level's entry on its track: an amount of 40 and a
        // scalar of 1.5 give 60.
        return provider.GetSpiritItemScalar(preset.LevelTrack, level) * preset.BaseStatAmount;
    }

    public float CalculateDerivedStatScalar(IBattleStatPresetProvider provider, BattleStats stat) =>
        stat == Record.Stat ? provider.GetSpiritItemPreset(Record.Rarity).PercentStatAmount : 0f;

    public void CacheSingleton(IModelContainerProvider<Spirit> provider) => Spirit = provider.Get(ModelType);

    public void CacheSingleton(Spirit? model) => Spirit = model;

    public void CacheSingletonIfNeeded(IModelMultiContainerProvider catalogues)
    {
        if (!string.IsNullOrEmpty(ModelType) && Spirit?.Name != ModelType) CacheSingleton(catalogues.GetProvider<Spirit>());
    }

    /// <summary>
    /// A memberwise clone is enough, as the other properties are numbers and strings; the copy
    /// shares the Spirit record.
    /// </summary>
    public SpiritInstance Copy() => ShallowClone();

    public SpiritInstance ShallowClone() => (SpiritInstance)MemberwiseClone();

    public bool ContentsAreEqual(SpiritInstance? other) =>
        other != null && Xp == other.Xp && ID == other.ID && ModelType == other.ModelType;

    public CollectionSnapshotSpirit GenSnapshot(string id) => new() { Type = ModelType, ID = id };
}
