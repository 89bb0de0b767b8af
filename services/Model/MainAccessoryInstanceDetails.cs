/*
 * Fits one main accessory to the shared logic of accessory details, by naming its record, track,
 * stats, prices and server requests. Stats and prices go through Known first, which loads the
 * record and throws if there is none. Copy works on copies of character and piece, while Refresh
 * wraps the same two anew.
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
    public override bool CanEquipElement => Mi?.Monster is not { } character || character.AccessoryType == Accessory.Type;
    protected override string PresetTrack => Accessory.PresetTrack;

    private Accessory Accessory => Known(Instance).Accessory!;

    public override bool HasNotificationBubble_Swap(INLInventoryProvider inventory) => IsAnyBetter(inventory.GetAccessories());

    /// <summary>
    /// Counts this piece whether it is worn or not, plus the matching ones in the other slots.
    /// </summary>
    public override int SetCount(IModelMultiContainerProvider modelProvider) =>
        new MonsterInstanceDetails(PlayerRank, RequireHolder(), modelProvider).SetCountPreview(Instance);

    public override void UpdateMonsterInstanceFromDetails() => RequireHolder().MainAccessory = Instance;

    /// <summary>
    /// The request names the gem now in the socket, so gemSlot must lie within the gem list if
    /// there is one.
    /// </summary>
    public override ImproveGemRequest GetAdjustGemsRequest(int gemSlot, int levelsToAdd) =>
        new() { Mob = RequireHolder().ModelType, Accessory = true, Gem = GemsList?[gemSlot], LevelsToAdd = levelsToAdd };

    public override ResetCommonEquipableRequest GetResetCommonEquipableRequest() => new() { HeldBy = RequireHolder().ModelType, Accessory = true };

    public override MainAccessoryInstanceDetails Copy()
    {
        var copy = new MainAccessoryInstanceDetails(PlayerRank, Mi?.Copy(), Instance.Copy(), ModelProvider!);
        // A copied character still holds the first piece. If that is this one, the copy must be
        // put on, or changes to it would not show in the copied character's stats.
        if (Mi?.MainAccessory?.ID == ID)
            copy.UpdateMonsterInstanceFromDetails();
        return copy;
    }

    public override MainAccessoryInstanceDetails Refresh() => new(PlayerRank, Mi, Instance, ModelProvider!);

    /// <summary>
    /// Known stands first because a tuple is evaluated from left to right, so the other two
    /// formulas find the record loaded.
    /// </summary>
    protected override (float Base, float Addition, float Scalar) Derive(BattleStats stat) =>
        (Known(Instance).CalculateBaseStat(BattleStatsProvider, stat), Instance.CalculateDerivedStatAddition(BattleStatsProvider, stat),
            Instance.CalculateDerivedStatScalar(stat));

    protected override AccessoryInstanceCosts Price(INLInventoryProvider inventory, int track, int ranks, int history, int arcane) =>
        new MainAccessoryInstanceCosts(Known(Instance), BattleStatsProvider, inventory,
            new() { BattleStatIndexToAdd = track, PeculiarityRanksToAdd = ranks, HistoryLevelsToAdd = history, ArcaneLevelsToAdd = arcane });
}
