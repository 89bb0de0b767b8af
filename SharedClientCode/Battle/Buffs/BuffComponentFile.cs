/*
 * Holds one dictionary per kind of buff component, keyed by component name, and merges them into a
 * single lookup from name to component. BuildDictionary passes the dictionaries one after another
 * to a ComponentMerge, which rejects a null one and lets later entries overwrite earlier ones of
 * the same name. The dictionaries must therefore be filled before BuildDictionary is called. The
 * names in the merged result share one namespace across the kinds, and a buff refers to its
 * components by such names in its Components list.
 */
namespace Brindle.Battle;

/// <summary>The catalogue of buff components, grouped by kind. Every kind must be there, if only empty.</summary>
public sealed class BuffComponentFile : ModelFile<BuffComponent>
{
    /// <summary>
    /// A dictionary left null makes BuildDictionary throw, while an empty one adds nothing. The
    /// exception names the component type, so a property keeps the same name as its type; otherwise
    /// the message would point to a key that doesn't exist. A new kind needs two changes here: a
    /// property and an Add call in BuildDictionary. With the property alone, its components would
    /// load but never reach the merged lookup, and no exception would tell of it.
    /// </summary>
    public Dictionary<string, AddSpiritBuffComponent>? AddSpiritBuffComponent { get; set; }
    /// <summary>
    /// BuffInstance.StatsHangOnConditions looks for exactly this kind with a null Condition; a
    /// different kind that answers ScalarForStat is treated as depending on conditions.
    /// </summary>
    public Dictionary<string, BattleStatScalarBuffComponent>? BattleStatScalarBuffComponent { get; set; }
    public Dictionary<string, BuffAfterTimeBuffComponent>? BuffAfterTimeBuffComponent { get; set; }
    public Dictionary<string, BuffOnAllyDeathBuffComponent>? BuffOnAllyDeathBuffComponent { get; set; }
    public Dictionary<string, BuffOnBattleStartBuffComponent>? BuffOnBattleStartBuffComponent { get; set; }
    public Dictionary<string, BuffOnDeathBuffComponent>? BuffOnDeathBuffComponent { get; set; }
    public Dictionary<string, BuffOnEnemyDeathBuffComponent>? BuffOnEnemyDeathBuffComponent { get; set; }
    public Dictionary<string, BuffOnHitBuffComponent>? BuffOnHitBuffComponent { get; set; }
    public Dictionary<string, BuffOnHurtBuffComponent>? BuffOnHurtBuffComponent { get; set; }
    public Dictionary<string, BuffOnTurnBuffComponent>? BuffOnTurnBuffComponent { get; set; }
    public Dictionary<string, BuffOnTurnEndBuffComponent>? BuffOnTurnEndBuffComponent { get; set; }
    public Dictionary<string, BuffOnTurnStartBuffComponent>? BuffOnTurnStartBuffComponent { get; set; }
    public Dictionary<string, DamageOverTimeBuffComponent>? DamageOverTimeBuffComponent { get; set; }
    /// <summary>
    /// The spelling matches the type name, which the exception for a null dictionary prints.
    /// Renaming the property alone would separate the two.
    /// </summary>
    public Dictionary<string, DamageScalorBuffComponent>? DamageScalorBuffComponent { get; set; }
    public Dictionary<string, EnterBattleBuffComponent>? EnterBattleBuffComponent { get; set; }
    public Dictionary<string, FixedPercentAdjustHpBuffComponent>? FixedPercentAdjustHpBuffComponent { get; set; }
    public Dictionary<string, FlatAdjustHpBuffComponent>? FlatAdjustHpBuffComponent { get; set; }
    public Dictionary<string, GetTurnBuffComponent>? GetTurnBuffComponent { get; set; }
    public Dictionary<string, GuardBuffComponent>? GuardBuffComponent { get; set; }
    public Dictionary<string, HealOverTimeBuffComponent>? HealOverTimeBuffComponent { get; set; }
    public Dictionary<string, HoldGroundBuffComponent>? HoldGroundBuffComponent { get; set; }
    public Dictionary<string, ModifyDamageBuffComponent>? ModifyDamageBuffComponent { get; set; }
    public Dictionary<string, ModifyTuBuffComponent>? ModifyTuBuffComponent { get; set; }
    public Dictionary<string, ImmunityBuffComponent>? ImmunityBuffComponent { get; set; }
    public Dictionary<string, InstantDeathBuffComponent>? InstantDeathBuffComponent { get; set; }
    public Dictionary<string, InstantLastReinforcementDeathBuffComponent>? InstantLastReinforcementDeathBuffComponent { get; set; }
    public Dictionary<string, LifeFlipBuffComponent>? LifeFlipBuffComponent { get; set; }
    public Dictionary<string, LoseTurnBuffComponent>? LoseTurnBuffComponent { get; set; }
    public Dictionary<string, OthersEnterBuffComponent>? OthersEnterBuffComponent { get; set; }
    public Dictionary<string, PercentAdjustHpBuffComponent>? PercentAdjustHpBuffComponent { get; set; }
    public Dictionary<string, ReduceBuffDurationBuffComponent>? ReduceBuffDurationBuffComponent { get; set; }
    public Dictionary<string, ReinforcementMoveBackToFrontBuffComponent>? ReinforcementMoveBackToFrontBuffComponent { get; set; }
    public Dictionary<string, ReinforcementMoveFrontToBackBuffComponent>? ReinforcementMoveFrontToBackBuffComponent { get; set; }
    public Dictionary<string, RemoveAfterTurnsBuffComponent>? RemoveAfterTurnsBuffComponent { get; set; }
    public Dictionary<string, RemoveBuffsBuffComponent>? RemoveBuffsBuffComponent { get; set; }
    public Dictionary<string, RemoveOnHurtBuffComponent>? RemoveOnHurtBuffComponent { get; set; }
    public Dictionary<string, RemoveOnSourceDeathBuffComponent>? RemoveOnSourceDeathBuffComponent { get; set; }
    public Dictionary<string, RemoveOnSourceLeaveBuffComponent>? RemoveOnSourceLeaveBuffComponent { get; set; }
    public Dictionary<string, RevengeBuffComponent>? RevengeBuffComponent { get; set; }
    public Dictionary<string, SendToReinforcementsBuffComponent>? SendToReinforcementsBuffComponent { get; set; }
    public Dictionary<string, StealthBuffComponent>? StealthBuffComponent { get; set; }
    public Dictionary<string, StunAbsorbBuffComponent>? StunAbsorbBuffComponent { get; set; }
    public Dictionary<string, StunBuffComponent>? StunBuffComponent { get; set; }
    public Dictionary<string, StunModifyBuffComponent>? StunModifyBuffComponent { get; set; }
    public Dictionary<string, SummonMonsterBuffComponent>? SummonMonsterBuffComponent { get; set; }

    /// <summary>
    /// Builds a new merge on each call, so the returned dictionary isn't shared between calls, but
    /// the component objects in it are the same ones that the properties hold. Changing a component
    /// through either route shows in both.
    /// </summary>
    public override Dictionary<string, BuffComponent> BuildDictionary()
    {
        // The order of the Add calls settles duplicate names, without an exception. If
        // AddSpiritBuffComponent and StunBuffComponent both define "x", the first call stores the
        // spirit component under "x" and the later one replaces it, so "x" yields the stun
        // component. Moving a call can thus change which behaviour a buff gets. The first null
        // dictionary stops the chain, so a file that lacks several kinds reports only the earliest
        // of them. The file name passed in serves just that message.
        return new ComponentMerge<BuffComponent>("BuffComponent.json")
            .Add(AddSpiritBuffComponent)
            .Add(BattleStatScalarBuffComponent)
            .Add(BuffAfterTimeBuffComponent)
            .Add(BuffOnAllyDeathBuffComponent)
            .Add(BuffOnBattleStartBuffComponent)
            .Add(BuffOnDeathBuffComponent)
            .Add(BuffOnEnemyDeathBuffComponent)
            .Add(BuffOnHitBuffComponent)
            .Add(BuffOnHurtBuffComponent)
            .Add(BuffOnTurnBuffComponent)
            .Add(BuffOnTurnEndBuffComponent)
            .Add(BuffOnTurnStartBuffComponent)
            .Add(DamageOverTimeBuffComponent)
            .Add(DamageScalorBuffComponent)
            .Add(EnterBattleBuffComponent)
            .Add(FixedPercentAdjustHpBuffComponent)
            .Add(FlatAdjustHpBuffComponent)
            .Add(GetTurnBuffComponent)
            .Add(GuardBuffComponent)
            .Add(HealOverTimeBuffComponent)
            .Add(HoldGroundBuffComponent)
            .Add(ModifyDamageBuffComponent)
            .Add(ModifyTuBuffComponent)
            .Add(ImmunityBuffComponent)
            .Add(InstantDeathBuffComponent)
            .Add(InstantLastReinforcementDeathBuffComponent)
            .Add(LifeFlipBuffComponent)
            .Add(LoseTurnBuffComponent)
            .Add(OthersEnterBuffComponent)
            .Add(PercentAdjustHpBuffComponent)
            .Add(ReduceBuffDurationBuffComponent)
            .Add(ReinforcementMoveBackToFrontBuffComponent)
            .Add(ReinforcementMoveFrontToBackBuffComponent)
            .Add(RemoveAfterTurnsBuffComponent)
            .Add(RemoveBuffsBuffComponent)
            .Add(RemoveOnHurtBuffComponent)
            .Add(RemoveOnSourceDeathBuffComponent)
            .Add(RemoveOnSourceLeaveBuffComponent)
            .Add(RevengeBuffComponent)
            .Add(SendToReinforcementsBuffComponent)
            .Add(StealthBuffComponent)
            .Add(StunAbsorbBuffComponent)
            .Add(StunBuffComponent)
            .Add(StunModifyBuffComponent)
            .Add(SummonMonsterBuffComponent)
            .Components;
    }
}
