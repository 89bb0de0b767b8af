/*
 * Carries the state that wearable pieces share and turns it into numbers for MonsterInstance. The
 * path runs from the content record to its preset track, from there with BattleStatTrackIndex to
 * one preset, and on to stats and set name. Gems are added flat on top, after the scaling.
 * Subclasses supply the record and choose the stats that research raises. The record has to be
 * cached first, or reading the preset throws.
 */
using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

/// <summary>What postcards, accessories and sub-accessories have in common: research, an upgrade track and sockets.</summary>
public abstract partial class CommonEquipable
{
    /// <summary>Key of the content record.</summary>
    public string ModelType { get; set; } = null!;

    public int PeculiarityRank { get; set; }
    public int HistoryLevel { get; set; }
    public int ArcaneLevel { get; set; }

    /// <summary>The step reached on the upgrade track.</summary>
    public int BattleStatTrackIndex { get; set; }

    public int Evolution { get; set; }

    /// <summary>Names of the gems in the sockets; an empty name is an empty socket.</summary>
    public List<string>? Gems { get; set; }

    /// <summary>The stat that arcane research raises.</summary>
    [JsonIgnore]
    public abstract BattleStats ArcaneBattleStat { get; }

    /// <summary>The stat that history research raises.</summary>
    [JsonIgnore]
    public abstract BattleStats HistoryBattleStat { get; }

    /// <summary>
    /// A share to add to a multiplier, 0.015 for each level: level 10 gives 0.15.
    /// </summary>
    public float ArcaneScalar => ArcaneLevel * 0.015f;

    public virtual float HistoryScalar => HistoryLevel * 0.0075f;

    [JsonIgnore]
    public abstract IEquipableModel? EquipableModel { get; }

    public abstract void CacheSingletonIfNeeded(IModelMultiContainerProvider catalogues);

    private string PresetTrack =>
        EquipableModel?.PresetTrack ?? throw new InvalidOperationException($"\"{ModelType}\" has no content record with an upgrade track.");

    public float PeculiarityRankScalar() => StatScalarTable.PeculiarityRankScalarForRank(PeculiarityRank);

    public EquipablePreset GetStatPreset(IBattleStatPresetProvider provider) =>
        provider.GetEquipablePreset(PresetTrack, BattleStatTrackIndex);

    public string GetSetName(IBattleStatPresetProvider provider) => GetStatPreset(provider).Set;

    /// <summary>
    /// Only HP and Atk get something from the preset: half of StatOne times the peculiarity scalar.
    /// With StatOne 200, a scalar of 1.5 and an HP gem of 40, HP gets 200 * 1.5 * 0.5 + 40 = 190.
    /// </summary>
    public virtual float CalculateDerivedStatAddition(IBattleStatPresetProvider provider, BattleStats stat)
    {
        var value = stat is BattleStats.HP or BattleStats.Atk
            ? GetStatPreset(provider).StatOne * PeculiarityRankScalar() * 0.5f
            : 0f;
        return WithGems(provider, stat, value);
    }

    public Dictionary<BattleStats, long> GemStats(IBattleStatPresetProvider provider)
    {
        var stats = new Dictionary<BattleStats, long>();
        AddGemStats(provider, stats);
        return stats;
    }

    /// <summary>
    /// Works on the caller's map, so that a character can gather the gems of several pieces in one.
    /// </summary>
    internal void AddGemStats(IBattleStatPresetProvider provider, Dictionary<BattleStats, long> stats)
    {
        foreach (var name in Gems ?? [])
        {
            if (string.IsNullOrEmpty(name)) continue;

            var gem = provider.GetGemPreset(name);
            stats.DictionaryAdd(gem.Stat, gem.Amount);
        }
    }

    /// <summary>Clears research and sockets.</summary>
    public virtual void ResetHeldItems()
    {
        HistoryLevel = 0;
        ArcaneLevel = 0;
        PeculiarityRank = 0;
        Gems = null;
    }

    /// <summary>Between two kinds, only the research goes over.</summary>
    public virtual void CopyTo(CommonEquipable target)
    {
        target.PeculiarityRank = PeculiarityRank;
        target.HistoryLevel = HistoryLevel;
        target.ArcaneLevel = ArcaneLevel;
        // Track, evolution and gems belong to the kind of piece, so another kind stops here.
        if (target.GetType() != GetType()) return;

        target.ModelType = ModelType;
        target.BattleStatTrackIndex = BattleStatTrackIndex;
        target.Evolution = Evolution;
        // The list itself is shared: a change to it shows in both pieces.
        target.Gems = Gems;
    }

    /// <summary>
    /// Leaves the three research values out; pieces that differ only there count as equal.
    /// </summary>
    protected bool TrackAndGemsAreEqual(CommonEquipable other) =>
        BattleStatTrackIndex == other.BattleStatTrackIndex
        && Evolution == other.Evolution
        && ModelType == other.ModelType
        && Gem.CollectionContentsAreaEqual(Gems, other.Gems);

    /// <summary>Adds what the gems give to the stat, one after the other.</summary>
    protected float WithGems(IBattleStatPresetProvider provider, BattleStats stat, float value)
    {
        if (Gems == null) return value;

        foreach (var name in Gems)
        {
            // An empty socket has no preset to look up.
            if (string.IsNullOrEmpty(name)) continue;

            var gem = provider.GetGemPreset(name);
            if (gem.Stat == stat) value += gem.Amount;
        }

        return value;
    }
}
