using System.Runtime.CompilerServices;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A piece of equipment as screens show it, for one character and one player rank. It watches nothing: after a change its owner takes the
/// result of Refresh. Writing to it changes the piece itself, so a preview is made on a Copy.
/// </summary>
public abstract class EquipmentInstanceDetails(int playerRank, MonsterInstance? mi, IModelMultiContainerProvider? modelProvider) : ObservableObject
{
    private const int Slots = MonsterInstance.MAX_GEMS_IN_ANYTHING;

    private SetModel? setModel;
    private EquipablePreset? equipablePreset;

    public abstract CommonEquipable InstanceEquippable { get; }
    public abstract Model? Model { get; }

    /// <summary>What the piece is worth at its present step.</summary>
    public EquipablePreset EquipablePreset => equipablePreset ??= BattleStatsProvider.GetEquipablePreset(PresetTrack, Track);
    public IBattleStatPresetProvider BattleStatsProvider => ModelProvider!.BattleStatsProvider;

    /// <summary>Who wears the piece, or may come to wear it.</summary>
    public MonsterInstance? Mi
    {
        get
        {
            mi?.CacheAllSingletonsIfNeeded(ModelProvider!);
            return mi;
        }
    }

    /// <summary>Better for the character than what is worn in this place.</summary>
    public bool IsBetter { get; init; }

    protected int PlayerRank { get; } = playerRank;

    protected IModelMultiContainerProvider? ModelProvider { get; } = modelProvider;

    /// <summary>Counted from 0; shown from 1.</summary>
    public virtual int PeculiarityRank
    {
        get => InstanceEquippable.PeculiarityRank;
        set => Write(PeculiarityRank, value, static (x, rank) => x.PeculiarityRank = rank);
    }

    public int PeculiarityRankDisplay => PeculiarityRank + 1;
    public int MaxPeculiarityRank => PlayerRank;
    public int MaxPeculiarityRankDisplay => PlayerRank;
    public bool IsAtCurrentMaxPeculiarityRank => PeculiarityRank + 1 >= PlayerRank;

    public int HistoryLevel
    {
        get => InstanceEquippable.HistoryLevel;
        set => Write(HistoryLevel, value, static (x, level) => x.HistoryLevel = Math.Min(level, Tables.MAX_HISTORY_LEVEL));
    }

    public int ArcaneLevel
    {
        get => InstanceEquippable.ArcaneLevel;
        set => Write(ArcaneLevel, value, static (x, level) => x.ArcaneLevel = Math.Min(level, Tables.MAX_ARCANE_LEVEL));
    }

    public int HistoryLevelDisplay => HistoryLevel;
    public int ArcaneLevelDisplay => ArcaneLevel;
    public bool IsHistoryMaxed => HistoryLevel >= Tables.MAX_HISTORY_LEVEL;
    public bool IsArcaneMaxed => ArcaneLevel >= Tables.MAX_ARCANE_LEVEL;
    public float ArcaneLevelBonusPercent => Maths.Percent(InstanceEquippable.ArcaneScalar);
    public float HistoryLevelBonusPercent => Maths.Percent(InstanceEquippable.HistoryScalar);
    public BattleStats ArcaneBattleStat => Known(InstanceEquippable).ArcaneBattleStat;
    public BattleStats HistoryBattleStat => Known(InstanceEquippable).HistoryBattleStat;
    public string ArcaneStatName => ArcaneBattleStat.ToString();
    public string HistoryStatName => HistoryBattleStat.ToString();
    public string ArcaneStatNameShort => ArcaneStatName + "Short";
    public string HistoryStatNameShort => HistoryStatName + "Short";
    public string ArcaneStatIconAsset => ArcaneStatName;
    public string HistoryStatIconAsset => HistoryStatName;

    /// <summary>The step on the upgrade track. One beyond the end is ignored.</summary>
    public int Track
    {
        get => InstanceEquippable.BattleStatTrackIndex;
        set
        {
            if (value > MaxTrack)
                return;
            Write(Track, value, static (x, track) => x.BattleStatTrackIndex = track);
            ResetPreset();
        }
    }

    public int MaxTrack => BattleStatsProvider.GetEquipablePresetTrackLength(PresetTrack) - 1;
    public bool IsAtMaxTrack => Track >= MaxTrack;
    public int Level => EquipablePreset.Level;

    /// <summary>The level at the end of the track.</summary>
    public int MaxLevel => BattleStatsProvider.GetEquipablePreset(PresetTrack, MaxTrack).Level;
    public int Evolution => EquipablePreset.Evolution;
    public bool IsEvolved => Evolution > 0;

    /// <summary>Players below this rank can't wear the piece. All players can wear one of less than 1.</summary>
    public int RequiredLevel => Level - Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP;
    public bool CanEquipLevel => CanWear(PlayerRank, Level);

    /// <summary>Whether this character may wear pieces of the kind. True when there is no character.</summary>
    public virtual bool CanEquipElement => true;
    public bool CanEquip => CanEquipElement && CanEquipLevel;
    public bool IsUnfit => !CanEquip;

    /// <summary>Why the character can't wear it.</summary>
    public string UnfitKey => CanEquipElement ? TooGrandKey : WrongKindKey;
    public string? WearerNameKey => Mi?.Monster?.NameKey;
    public string? WearerElementKey => Mi?.Monster?.Element.ToString();

    /// <summary>The character who wears the piece, or may come to wear it.</summary>
    public MonsterInstanceDetails? Holder => Mi is { } holder ? new(PlayerRank, holder, ModelProvider!, ModelProvider!.Buffs) : null;

    /// <summary>The same with this piece on, in place of what is worn there.</summary>
    public MonsterInstanceDetails? HolderWhenWorn
    {
        get
        {
            if (Mi is not { } holder)
                return null;
            var dressed = holder.Copy();
            switch (InstanceEquippable)
            {
                case PostCardInstance card: dressed.PostCard = card; break;
                case AccessoryInstance main: dressed.MainAccessory = main; break;
                case SubAccessoryInstance sub:
                    dressed.SubAccessories ??= new SubAccessoryInstance?[MonsterInstance.MAX_SUB_ACCESSORIES];
                    dressed.SubAccessories[Known(sub).SubAccessory!.Type == SubAccessoryType.Perf ? 0 : 1] = sub;
                    break;
            }
            return new(PlayerRank, dressed, ModelProvider!, ModelProvider!.Buffs);
        }
    }

    public string SetName => EquipablePreset.Set;
    public SetModel SetModel => setModel ??= new(SetName);
    public int SetStars => SetModel.Stars;

    /// <summary>Counts towards what several pieces of one kind give together.</summary>
    public virtual bool IsOfSet => SetName.Length > 0;
    public bool IsDivine => SetName == Constants.SET_DIVINE;

    public float VitalityFinal => CalculateFinal(BattleStats.Vitality);
    public float WillPowerFinal => CalculateFinal(BattleStats.WillPower);
    public float StrengthFinal => CalculateFinal(BattleStats.Strength);
    public float IntelligenceFinal => CalculateFinal(BattleStats.Intelligence);

    public List<string>? GemsList
    {
        get => InstanceEquippable.Gems;
        set => Write(GemsList, value, static (x, gems) => x.Gems = gems);
    }

    /// <summary>Always one entry for each socket, like the next three.</summary>
    public Gem?[] Gems => [GetGem(0), GetGem(1), GetGem(2)];
    public int GemsCount => Gems.Count(static x => x is not null);
    public GemStatPreset?[] GemsStats => [GetGemStat(0), GetGemStat(1), GetGemStat(2)];
    public GemDetails?[] GemsDetails => [GetGemDetails(0), GetGemDetails(1), GetGemDetails(2)];
    public bool[] CanLevelUpGem => [.. Gems.Select(static x => x?.Level < Tables.MAX_GEM_LEVEL)];
    public bool HasGem_SlotA => HasGem(0);
    public bool HasGem_SlotB => HasGem(1);
    public bool HasGem_SlotC => HasGem(2);

    public virtual bool CanTransferGemsInto => GemsCount == 0;
    public virtual bool CanTransferResearchInto => ArcaneLevel == 0 && HistoryLevel == 0;
    public virtual bool CanTransferPeculiarityInto => PeculiarityRank == 0;
    public bool CanTransferInto => CanTransferGemsInto || CanTransferResearchInto || CanTransferPeculiarityInto;

    /// <summary>There is anything on the piece that could go over to another one.</summary>
    public virtual bool HasThingsToTransfer => !CanTransferGemsInto || !CanTransferResearchInto || !CanTransferPeculiarityInto;

    protected abstract string PresetTrack { get; }
    protected virtual string TooGrandKey => "UI/LevelTooLowToEquipAccessoryMessage";
    protected virtual string WrongKindKey => "UI/EquipmentUnfitMessage";

    public Gem? GetGem(int slot) => GemName(slot) is { } gem ? ModelProvider?.Get<Gem>(gem) : null;

    public bool HasGem(int slot) => GetGem(slot) is not null;

    public GemStatPreset? GetGemStat(int slot) => ModelProvider is not null && GemName(slot) is { } gem ? BattleStatsProvider.GetGemPreset(gem) : null;

    public GemDetails? GetGemDetails(int slot) => GetGem(slot) is { } gem ? new(gem, BattleStatsProvider) : null;

    /// <summary>What the piece adds to a stat in the end.</summary>
    public abstract float CalculateFinal(BattleStats stat);

    /// <summary>Whether this piece has something that the other one lacks.</summary>
    public virtual bool CanTransferFromThisTo(EquipmentInstanceDetails? other) => other is not null
        && ((!CanTransferGemsInto && other.CanTransferGemsInto)
            || (!CanTransferResearchInto && other.CanTransferResearchInto)
            || (!CanTransferPeculiarityInto && other.CanTransferPeculiarityInto));

    /// <summary>The price of one more level of each research; the caller disposes it.</summary>
    public abstract EquippableInstanceCosts CreateResearchCosts(INLInventoryProvider inventory);
    public abstract EquippableInstanceCosts CreatePeculiarityRankCosts(INLInventoryProvider inventory);
    public abstract EquippableInstanceCosts CreateTrackCosts(INLInventoryProvider inventory);

    public bool CanImproveResearch(INLInventoryProvider inventory)
    {
        using var costs = CreateResearchCosts(inventory);
        return (costs.CanSpendArcane() && !IsArcaneMaxed) || (costs.CanSpendHistory() && !IsHistoryMaxed);
    }

    public bool CanImproveResearch_Arcane(INLInventoryProvider inventory)
    {
        using var costs = CreateResearchCosts(inventory);
        return costs.CanSpendArcane() && !IsArcaneMaxed;
    }

    public bool CanImproveResearch_History(INLInventoryProvider inventory)
    {
        using var costs = CreateResearchCosts(inventory);
        return costs.CanSpendHistory() && !IsHistoryMaxed;
    }

    public bool CanImprovePeculiarityRank(INLInventoryProvider inventory)
    {
        if (PeculiarityRank + 1 >= inventory.GetAmount(InventoryCategory.Player, nameof(PlayerDataService.Rank)))
            return false;
        using var costs = CreatePeculiarityRankCosts(inventory);
        return costs.CanSpend();
    }

    public bool CanLevelUp(INLInventoryProvider inventory)
    {
        // At the end of the track the provider gives its last step again.
        var next = BattleStatsProvider.GetEquipablePreset(PresetTrack, Track + 1);
        if (next == BattleStatsProvider.GetEquipablePreset(PresetTrack, Track) || !CanWear(PlayerRank, next.Level))
            return false;
        using var costs = CreateTrackCosts(inventory);
        return costs.CanSpend();
    }

    /// <summary>Whether the training screens should point at this piece.</summary>
    public virtual bool HasNotificationBubble_Training(INLInventoryProvider inventory) => false;

    /// <summary>To be called after the piece's step was changed behind this object's back.</summary>
    public void ResetPreset() => equipablePreset = null;

    /// <summary>Takes research and gems off, and the upgrades if asked to.</summary>
    public void Untrain(bool untrainTrack)
    {
        PeculiarityRank = 0;
        HistoryLevel = 0;
        ArcaneLevel = 0;
        GemsList = [];
        if (untrainTrack)
            Track = 0;
    }

    protected static bool CanWear(int playerRank, int level) => playerRank + Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP >= level;

    /// <summary>Returns the piece with its record loaded, which formulas and prices read.</summary>
    protected T Known<T>(T instance) where T : CommonEquipable
    {
        if (ModelProvider is not null)
            instance.CacheSingletonIfNeeded(ModelProvider);
        if (instance.EquipableModel is null)
            throw new InvalidOperationException($"There is no equipment \"{instance.ModelType}\".");
        return instance;
    }

    /// <summary>Tells before and after, but only of a new value; what is stored may be less than asked for.</summary>
    protected bool Write<T>(T current, T value, Action<CommonEquipable, T> store, [CallerMemberName] string property = "")
    {
        if (EqualityComparer<T>.Default.Equals(current, value))
            return false;
        OnPropertyChanging(property);
        store(InstanceEquippable, value);
        OnPropertyChanged(property);
        return true;
    }

    private string? GemName(int slot) => slot < Slots && GemsList?.ElementAtOrDefault(slot) is { Length: > 0 } gem ? gem : null;
}
