/*
 * Gives screens one view of a worn or loose accessory: its text keys and pictures, its stats, the
 * costs of training it and whether a notification bubble is due. Subclasses supply the
 * kind-specific parts, above all Derive, which feeds every final stat, and Price, which the three
 * cost methods call with the number of steps wanted. Common pieces are shut out of upgrades,
 * transfers and sets by checks placed before the base class is asked.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>What main accessories and sub-accessories have in common. Common ones can only be worn, not trained.</summary>
public abstract class AccessoryInstanceDetails(int playerRank, MonsterInstance? mi, IModelMultiContainerProvider modelProvider)
    : EquipmentInstanceDetails(playerRank, mi, modelProvider)
{
    public abstract string ID { get; }
    public abstract AccessoryRarity Rarity { get; }

    /// <summary>Ring, Neck, Ear, Perf or Broc.</summary>
    public abstract string TypeName { get; }
    public string ModelType => InstanceEquippable.ModelType;
    public string Name => Model!.Name;
    /// <summary>
    /// A piece named "Abc" has the key "AbcName", and "AbcEName" once evolved.
    /// </summary>
    public string NameKey => Name + (IsEvolved ? "EName" : "Name");
    public string DescriptionKey => Name + (IsEvolved ? "EDescription" : "Description");
    public string RarityText => Rarity.ToString();
    public string TypeNameKey => TypeName;
    public string ImageThumbnailAddress => Model!.SpriteThumbnailAddress(IsEvolved);
    public string ImageAddress => Model!.SpriteFullSizeAddress(IsEvolved);

    public string Sign => SignOf(TypeName);

    /// <summary>
    /// Lowers the type name itself and doesn't go through SignOf: Perf gives "no-perf" here, though
    /// its Sign is "perfume".
    /// </summary>
    public string EmptyAccessoryThumbnailAddress => "no-" + TypeName.ToLowerInvariant();
    /// <summary>
    /// Relies on the order of the enum: rarities that count as common must have lower values than
    /// R.
    /// </summary>
    public bool IsCommon => Rarity < AccessoryRarity.R;
    public bool IsUpgradableType => !IsCommon;
    public override bool IsOfSet => !IsCommon && base.IsOfSet;

    public BattleStats PrimaryStat => ArcaneBattleStat;
    public virtual BattleStats SecondaryStat => HistoryBattleStat;
    public virtual bool HasSecondaryStat => true;
    public string PrimaryStatName => PrimaryStat.ToString();
    public string SecondaryStatName => SecondaryStat.ToString();
    /// <summary>
    /// The four base stats share one number of the preset; only the primary and secondary stats
    /// have their own.
    /// </summary>
    public float VitalityBase => EquipablePreset.BaseStat;
    public float WillPowerBase => EquipablePreset.BaseStat;
    public float StrengthBase => EquipablePreset.BaseStat;
    public float IntelligenceBase => EquipablePreset.BaseStat;
    public float PrimaryStatBase => EquipablePreset.StatOne;
    public float SecondaryStatBase => EquipablePreset.StatTwo;
    public float PrimaryStatFinal => CalculateFinal(PrimaryStat);
    public float SecondaryStatFinal => CalculateFinal(SecondaryStat);
    public float AtkFinal => CalculateFinal(BattleStats.Atk);
    public float HPFinal => CalculateFinal(BattleStats.HP);

    public override bool CanTransferGemsInto => IsUpgradableType && base.CanTransferGemsInto;
    public override bool CanTransferResearchInto => IsUpgradableType && base.CanTransferResearchInto;
    public override bool CanTransferPeculiarityInto => IsUpgradableType && base.CanTransferPeculiarityInto;
    public override bool HasThingsToTransfer => IsUpgradableType && base.HasThingsToTransfer;

    /// <summary>The name of the kind's sign in the theme.</summary>
    public static string SignOf(string typeName) => typeName switch
    {
        nameof(SubAccessoryType.Perf) => "perfume",
        nameof(SubAccessoryType.Broc) => "star",
        var main => main.ToLowerInvariant(),
    };

    /// <summary>
    /// A main accessory must match the character's accessory type, and the player's rank must allow
    /// the level of its preset.
    /// </summary>
    public static bool CanEquipDefault(MonsterInstance character, AccessoryInstance accessory, int playerRank, IBattleStatPresetProvider presets) =>
        accessory.Accessory!.Type == character.Monster!.AccessoryType && CanWear(playerRank, accessory.GetStatPreset(presets).Level);

    /// <summary>
    /// Sub-accessories fit every character, so only rank and level decide.
    /// </summary>
    public static bool CanEquipDefault(MonsterInstance character, SubAccessoryInstance accessory, int playerRank, IBattleStatPresetProvider presets) =>
        CanWear(playerRank, accessory.GetStatPreset(presets).Level);

    /// <summary>
    /// For the primary and secondary stat the addition is the starting value, for others the base;
    /// the scalar is then a share on top. A start of 200 with a scalar of 0.1 gives 220.
    /// </summary>
    public override float CalculateFinal(BattleStats stat)
    {
        var (basic, addition, scalar) = Derive(stat);
        var value = stat == PrimaryStat || stat == SecondaryStat ? addition : basic;
        return value + value * scalar;
    }

    public override AccessoryInstanceCosts CreatePeculiarityRankCosts(INLInventoryProvider inventory) => Price(inventory, ranks: 1);

    /// <summary>
    /// At the maximum the price is asked for 0 steps, so callers still get a costs object.
    /// </summary>
    public override AccessoryInstanceCosts CreateTrackCosts(INLInventoryProvider inventory) => Price(inventory, track: IsAtMaxTrack ? 0 : 1);

    /// <summary>
    /// One price covers a step in both tracks. With history maxed and arcane not, it asks for
    /// history 0 and arcane 1.
    /// </summary>
    public override AccessoryInstanceCosts CreateResearchCosts(INLInventoryProvider inventory) =>
        Price(inventory, history: IsHistoryMaxed ? 0 : 1, arcane: IsArcaneMaxed ? 0 : 1);

    /// <summary>
    /// Both pieces must be upgradable; null or another kind of equipment fails the pattern and
    /// gives false.
    /// </summary>
    public override bool CanTransferFromThisTo(EquipmentInstanceDetails? other) =>
        IsUpgradableType && other is AccessoryInstanceDetails { IsUpgradableType: true } && base.CanTransferFromThisTo(other);

    /// <summary>
    /// One affordable kind of training is enough. A common piece gives false before anything in the
    /// inventory is looked at.
    /// </summary>
    public override bool HasNotificationBubble_Training(INLInventoryProvider inventory) =>
        IsUpgradableType && (CanImprovePeculiarityRank(inventory) || CanLevelUp(inventory) || HasNotificationBubble_SpecialAttributes(inventory));

    /// <summary>
    /// Kept apart so that a subclass can change what counts here without repeating the other
    /// checks.
    /// </summary>
    public virtual bool HasNotificationBubble_SpecialAttributes(INLInventoryProvider inventory) => CanImproveResearch(inventory);

    /// <summary>Whether the player has a better piece, of whatever type.</summary>
    public abstract bool HasNotificationBubble_Swap(INLInventoryProvider inventory);

    /// <summary>Pieces of the same set that the character would wear with this one.</summary>
    public abstract int SetCount(IModelMultiContainerProvider modelProvider);

    /// <summary>Puts this piece where the character wears the one of the same id.</summary>
    public abstract void UpdateMonsterInstanceFromDetails();
    public abstract ImproveGemRequest GetAdjustGemsRequest(int gemSlot, int levelsToAdd);
    public abstract ResetCommonEquipableRequest GetResetCommonEquipableRequest();

    /// <summary>Who wears the piece wears the copy in the copy.</summary>
    public abstract AccessoryInstanceDetails Copy();
    public abstract AccessoryInstanceDetails Refresh();

    /// <summary>
    /// Untrains the copy, not this piece, and tells Untrain to leave the track as it is.
    /// </summary>
    public AccessoryInstanceDetails UntrainedCopy()
    {
        var copy = Copy();
        copy.Untrain(untrainTrack: false);
        return copy;
    }

    protected abstract (float Base, float Addition, float Scalar) Derive(BattleStats stat);

    protected abstract AccessoryInstanceCosts Price(INLInventoryProvider inventory, int track = 0, int ranks = 0, int history = 0, int arcane = 0);

    /// <summary>
    /// For steps that make sense only on a worn piece: throws instead of returning null when there
    /// is no holder.
    /// </summary>
    protected MonsterInstance RequireHolder() => Mi ?? throw new InvalidOperationException($"Nobody wears {Name}.");

    /// <summary>Equal pieces never count as better.</summary>
    protected bool IsAnyBetter(IEnumerable<CommonEquipable> owned)
    {
        // Worth is the sum of the two special stats, and BaseStat only breaks ties. Against 30 +
        // 20, a piece with 25 + 25 wins only with a higher BaseStat, and one with 26 + 25 wins
        // whatever its BaseStat.
        var worth = PrimaryStatBase + SecondaryStatBase;
        return owned.Any(x =>
        {
            var preset = x.GetStatPreset(BattleStatsProvider);
            var other = preset.StatOne + preset.StatTwo;
            return other > worth || (other == worth && preset.BaseStat > EquipablePreset.BaseStat);
        });
    }
}
