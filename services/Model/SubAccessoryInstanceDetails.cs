/*
 * Presents one sub-accessory to screens and supplies the base class with what is particular to
 * this kind: catalogue entry, stats, prices and requests. The accessory itself is Instance; its
 * place on the character is not stored but searched by ID each time in the holder's
 * SubAccessories. Members that need this place or the holder's way of attacking go through
 * RequireHolder, while Copy, Refresh and the research bubble also allow for no holder. After
 * Instance is replaced, UpdateMonsterInstanceFromDetails writes it back into the slot.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A perfume or brooch as screens show it.</summary>
public sealed class SubAccessoryInstanceDetails(int playerRank, MonsterInstance? mi, SubAccessoryInstance instance, IModelMultiContainerProvider modelProvider)
    : AccessoryInstanceDetails(playerRank, mi, modelProvider)
{
    public SubAccessoryInstance Instance { get; set; } = instance;
    public override CommonEquipable InstanceEquippable => Instance;
    public override Model? Model => SubAccessory;
    public override string ID => Instance.ID;
    public override AccessoryRarity Rarity => SubAccessory.Rarity;
    public override string TypeName => SubAccessory.Type.ToString();
    protected override string PresetTrack => SubAccessory.PresetTrack;

    private SubAccessory SubAccessory => Known(Instance).SubAccessory!;

    /// <summary>Its history research raises an attack, which is of use only to characters who attack that way.</summary>
    public bool AddsToAttack
    {
        get
        {
            // Wrapped in details anew at each read, because those are asked for the way of
            // attacking. Broc counts for magical attackers, any other type for physical ones.
            var wearer = new MonsterInstanceDetails(PlayerRank, RequireHolder(), ModelProvider!);
            return SubAccessory.Type == SubAccessoryType.Broc ? wearer.IsMagical : wearer.IsPhysical;
        }
    }

    /// <summary>
    /// Mi is tested first, since AddsToAttack needs a holder. Where history research is of no use
    /// to the wearer, the bubble goes by arcane research instead.
    /// </summary>
    public override bool HasNotificationBubble_SpecialAttributes(INLInventoryProvider inventory) =>
        Mi is not null && (AddsToAttack ? CanImproveResearch(inventory) : CanImproveResearch_Arcane(inventory));

    public override bool HasNotificationBubble_Swap(INLInventoryProvider inventory) => IsAnyBetter(inventory.GetSubAccessories());

    public override int SetCount(IModelMultiContainerProvider modelProvider) =>
        new MonsterInstanceDetails(PlayerRank, RequireHolder(), modelProvider).SetCountPreview(Instance, SubAccessory.Type);

    public override void UpdateMonsterInstanceFromDetails()
    {
        // An accessory that is in none of the holder's slots changes nothing here. An index that
        // was found also proves that SubAccessories isn't null.
        if (FindSlot() is >= 0 and var slot)
            RequireHolder().SubAccessories![slot] = Instance;
    }

    /// <summary>
    /// gemSlot must lie within GemsList; only a missing list is allowed for, and it leaves Gem
    /// null.
    /// </summary>
    public override ImproveGemRequest GetAdjustGemsRequest(int gemSlot, int levelsToAdd) =>
        new() { Mob = RequireHolder().ModelType, SubAccessory = FindSlot(), Gem = GemsList?[gemSlot], LevelsToAdd = levelsToAdd };

    public override ResetCommonEquipableRequest GetResetCommonEquipableRequest() => new() { HeldBy = RequireHolder().ModelType, SubAccessory = FindSlot() };

    public override SubAccessoryInstanceDetails Copy()
    {
        var copy = new SubAccessoryInstanceDetails(PlayerRank, Mi?.Copy(), Instance.Copy(), ModelProvider!);
        // Character and accessory are copied by separate calls, so the new accessory is put into
        // the new character's slot, to let changes to the one show in the other. Without a
        // character there is no slot to fill.
        if (Mi is not null)
            copy.UpdateMonsterInstanceFromDetails();
        return copy;
    }

    /// <summary>
    /// Keeps the same character and accessory and only makes a new wrapper, unlike Copy.
    /// </summary>
    public override SubAccessoryInstanceDetails Refresh() => new(PlayerRank, Mi, Instance, ModelProvider!);

    /// <summary>
    /// Gives the index from 0, or -1 if the holder has no accessories or none with this ID; empty
    /// slots are passed over.
    /// </summary>
    private int FindSlot() => Array.FindIndex(RequireHolder().SubAccessories ?? [], x => x?.ID == ID);

    protected override (float Base, float Addition, float Scalar) Derive(BattleStats stat) =>
        (Known(Instance).CalculateBaseStat(BattleStatsProvider, stat), Instance.CalculateDerivedStatAddition(BattleStatsProvider, stat),
            Instance.CalculateDerivedStatScalar(stat));

    /// <summary>
    /// The amounts describe a single step. The track also goes to the base class as its number of
    /// track steps, and the costs are updated before the constructor returns.
    /// </summary>
    protected override AccessoryInstanceCosts Price(INLInventoryProvider inventory, int track, int ranks, int history, int arcane) =>
        new SubAccessoryInstanceCosts(Known(Instance), BattleStatsProvider, inventory,
            new() { BattleStatIndexToAdd = track, PeculiarityRanksToAdd = ranks, HistoryLevelsToAdd = history, ArcaneLevelsToAdd = arcane });
}
