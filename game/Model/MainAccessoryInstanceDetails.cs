/*
 * Wraps one main accessory, and the monster that may wear it, for screens that show its stats,
 * price its training and build requests for the server. The model is looked up through the private
 * Accessory property, which the stats and prices read first. Members that need a wearer go through
 * RequireHolder, while the others work from the instance. Price objects come from Price, which
 * describes a single step as a request.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A ring, necklace or earring as screens show it.</summary>
public sealed class MainAccessoryInstanceDetails(int playerRank, MonsterInstance? mi, AccessoryInstance instance, IModelMultiContainerProvider modelProvider)
    : AccessoryInstanceDetails(playerRank, mi, modelProvider)
{
    public AccessoryInstance Instance { get; set; } = instance;
    public override CommonEquipable InstanceEquippable => Instance;
    public override Model? Model => Accessory;
    public override string ID => Instance.ID;
    public override AccessoryRarity Rarity => Accessory.Rarity;
    public override string TypeName => Accessory.Type.ToString();
    public override BattleStats SecondaryStat => BattleStats.Atk;
    /// <summary>
    /// Without a wearer, any accessory fits; with one, the types must match.
    /// </summary>
    public override bool CanEquipElement => HolderModel is not { } character || character.AccessoryType == Accessory.Type;
    protected override string PresetTrack => Accessory.PresetTrack;

    private Accessory Accessory
    {
        // Fills the instance's model on demand and throws when there is none, so Model, Rarity and
        // TypeName throw too and don't return null.
        get
        {
            Instance.CacheSingletonIfNeeded(ModelProvider!);
            return Instance.Accessory ?? throw new InvalidOperationException($"There is no accessory \"{ModelType}\".");
        }
    }

    public override float CalculateFinal(BattleStats stat)
    {
        // Read for its effect: the model is cached, or the call fails, before the instance
        // calculates anything.
        _ = Accessory;
        var value = stat == PrimaryStat || stat == SecondaryStat
            ? Instance.CalculateDerivedStatAddition(BattleStatsProvider, stat)
            : Instance.CalculateBaseStat(BattleStatsProvider, stat);
        // The scalar is a share of the value: 200 with a scalar of 0.1 gives 220.
        return value + value * Instance.CalculateDerivedStatScalar(stat);
    }

    public override MainAccessoryInstanceCosts CreatePeculiarityRankCosts(INLInventoryProvider inventory) => Price(inventory, new() { PeculiarityRanksToAdd = 1 });

    /// <summary>
    /// At the last track the step adds 0, so callers still get a price object, whose recipe is
    /// looked up for the present track.
    /// </summary>
    public override MainAccessoryInstanceCosts CreateTrackCosts(INLInventoryProvider inventory) =>
        Price(inventory, new() { BattleStatIndexToAdd = IsAtMaxTrack ? 0 : 1 });

    /// <summary>
    /// Both levels are priced as one step, and a maxed one adds 0: with arcane maxed and history
    /// not, the request holds 0 and 1.
    /// </summary>
    public override MainAccessoryInstanceCosts CreateResearchCosts(INLInventoryProvider inventory) =>
        Price(inventory, new() { ArcaneLevelsToAdd = IsArcaneMaxed ? 0 : 1, HistoryLevelsToAdd = IsHistoryMaxed ? 0 : 1 });

    public override bool HasNotificationBubble_Swap(INLInventoryProvider inventory) => IsAnyBetter(inventory.GetAccessories());

    public override int SetCount(IModelMultiContainerProvider modelProvider) =>
        new MonsterInstanceDetails(PlayerRank, RequireHolder(), modelProvider).SetCountPreview(Instance);

    public override void UpdateMonsterInstanceFromDetails() => RequireHolder().MainAccessory = Instance;

    public override ImproveGemRequest GetAdjustGemsRequest(int gemSlot, int levelsToAdd) =>
        new() { Mob = RequireHolder().ModelType, Accessory = true, Gem = GemsList?[gemSlot], LevelsToAdd = levelsToAdd };

    public override ResetCommonEquipableRequest GetResetCommonEquipableRequest() => new() { HeldBy = RequireHolder().ModelType, Accessory = true };

    public override MainAccessoryInstanceDetails Copy() => new(PlayerRank, Holder?.Copy(), Instance.Copy(), ModelProvider!);

    /// <summary>
    /// Wraps the same holder and instance in a new object, whereas Copy asks both for copies.
    /// </summary>
    public override MainAccessoryInstanceDetails Refresh() => new(PlayerRank, Holder, Instance, ModelProvider!);

    private MainAccessoryInstanceCosts Price(INLInventoryProvider inventory, ImproveAccessoryRequest step)
    {
        // The costs read instance.Accessory without a null check while they are constructed, so
        // the model must be cached first.
        _ = Accessory;
        return new(Instance, BattleStatsProvider, inventory, step);
    }
}
