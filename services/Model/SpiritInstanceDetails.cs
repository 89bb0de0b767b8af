using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A spirit as screens show it, for the character that carries it or may come to carry it.</summary>
public sealed class SpiritInstanceDetails(MonsterInstance? mi, SpiritInstance instance, IBattleStatPresetProvider presets) : ObservableObject
{
    public SpiritInstance Instance { get; set; } = instance;
    public IBattleStatPresetProvider BattleStatPresetProvider { get; set; } = presets;
    public MonsterInstance? Mi => mi;
    public Spirit? Spirit => Instance.Spirit;
    public Model? Model => Spirit;

    public SpiritRarity Rarity => Spirit!.Rarity;
    public string SpiritRarityKey => Spirit!.SpiritRarityKey;
    public BattleStats Stat => Spirit!.Stat;
    public string StatName => Stat.ToString();
    public string StatNameKey => StatName;
    public string StatIcon => StatName;
    public string NameKey => Spirit!.NameKey;
    public string IconAddress => Spirit!.IconAddress;
    public string FullSizeImageAddress => Spirit!.FullSizeImageAddress;

    public float StatPowerBase => Preset.BaseStatAmount;
    public float Scalar => BattleStatPresetProvider.GetSpiritItemScalar(Preset.LevelTrack, Level);
    public float ScalarPercent => Maths.Percent(Scalar);
    public float StatPowerFinal => Instance.CalculateDerivedStatAddition(BattleStatPresetProvider, Stat);
    public float PercentStatAmount => Preset.PercentStatAmount;
    public float PercentStatAmountDisplay => Maths.Percent(PercentStatAmount);

    public long Xp
    {
        get => Instance.Xp;
        set => SetProperty(Instance.Xp, value, Instance, static (spirit, xp) => spirit.Xp = xp);
    }

    public int Level => Tables.SpiritLevel(Xp, Rarity);
    public bool IsAtMaxLevel => Level == Tables.MAX_SPIRIT_LEVEL;

    /// <summary>The ends of the bar. At the last level it stays at its last stretch, and full.</summary>
    public long CurrentMinXp => Tables.GetXPForSpiritLevel(Math.Min(Level, Tables.MAX_SPIRIT_LEVEL - 1), Rarity);
    public long CurrentMaxXp => Tables.GetXPForSpiritLevel(Math.Min(Level + 1, Tables.MAX_SPIRIT_LEVEL), Rarity);
    public long XpNext => CurrentMaxXp - Xp;

    /// <summary>What another spirit gains from this one.</summary>
    public long XpToMerge => Instance.XpToMerge;

    /// <summary>No character carries two spirits of the same stat.</summary>
    public bool CanEquip => CanSwap(-1);

    private SpiritItemPreset Preset => BattleStatPresetProvider.GetSpiritItemPreset(Rarity);

    /// <summary>Whether it can take the place of the spirit in this slot.</summary>
    public bool CanSwap(int slot) => mi?.Spirit is not { } carried || !carried.Where((x, i) => i != slot && x?.Spirit?.Stat == Stat).Any();

    public SpiritInstanceDetails Copy() => new(mi?.Copy(), Instance.Copy(), BattleStatPresetProvider);

    public SpiritInstanceDetails Refresh() => new(mi, Instance, BattleStatPresetProvider);
}
