/*
 * Gives each of ten battle stats in three forms: the base value, the final value, and the final
 * value with relationship buffs. The properties only name a stat; Base and Final do the work. Both
 * go through Known, so that the records are loaded before a formula reads them.
 */
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Reckoned anew at every read: for screens that show one character, not for sorting many.</summary>
public sealed partial class MonsterInstanceDetails
{
    public float StrengthBase => Base(BattleStats.Strength);
    public float VitalityBase => Base(BattleStats.Vitality);
    public float WillPowerBase => Base(BattleStats.WillPower);
    public float IntelligenceBase => Base(BattleStats.Intelligence);
    public float HPBase => Base(BattleStats.HP);
    public float AtkBase => Base(BattleStats.Atk);
    public float PAtkBase => Base(BattleStats.PAtk);
    public float MAtkBase => Base(BattleStats.MAtk);
    public float PDefBase => Base(BattleStats.PDef);
    public float MDefBase => Base(BattleStats.MDef);

    public float StrengthFinal => Final(BattleStats.Strength);
    public float VitalityFinal => Final(BattleStats.Vitality);
    public float WillPowerFinal => Final(BattleStats.WillPower);
    public float IntelligenceFinal => Final(BattleStats.Intelligence);
    public float HPFinal => Final(BattleStats.HP);
    public float AtkFinal => Final(BattleStats.Atk);
    public float PAtkFinal => Final(BattleStats.PAtk);
    public float MAtkFinal => Final(BattleStats.MAtk);
    public float PDefFinal => Final(BattleStats.PDef);
    public float MDefFinal => Final(BattleStats.MDef);

    /// <summary>
    /// Reads the RelationshipBuffs property at each call. While that is null, these equal the plain
    /// final values.
    /// </summary>
    public float StrengthFinalWithBuff => Final(BattleStats.Strength, RelationshipBuffs);
    public float VitalityFinalWithBuff => Final(BattleStats.Vitality, RelationshipBuffs);
    public float WillPowerFinalWithBuff => Final(BattleStats.WillPower, RelationshipBuffs);
    public float IntelligenceFinalWithBuff => Final(BattleStats.Intelligence, RelationshipBuffs);
    public float HPFinalWithBuff => Final(BattleStats.HP, RelationshipBuffs);
    public float AtkFinalWithBuff => Final(BattleStats.Atk, RelationshipBuffs);
    public float PAtkFinalWithBuff => Final(BattleStats.PAtk, RelationshipBuffs);
    public float MAtkFinalWithBuff => Final(BattleStats.MAtk, RelationshipBuffs);
    public float PDefFinalWithBuff => Final(BattleStats.PDef, RelationshipBuffs);
    public float MDefFinalWithBuff => Final(BattleStats.MDef, RelationshipBuffs);

    /// <summary>
    /// Follows from the level alone: level 40 hands 0.2 to Maths.Percent.
    /// </summary>
    public float BattleStatsPercent => Maths.Percent(Level * 0.005f);

    private float Base(BattleStats stat) => Known.CalculateBaseStat(BattleStatPreset, stat, Level, Rank, null, 1);

    /// <summary>
    /// Reckons the whole table of stats and takes one from it, so showing ten stats reckons it ten
    /// times. A stat missing from the table reads as 0. Unlike Power, this takes neither the buffs
    /// nor the campus bonus from the provider, so the two can move apart.
    /// </summary>
    private float Final(BattleStats stat, RelationshipBuffs? buffs = null) =>
        Known.CalculateBattleStats(Rank, BattleStatPreset, buffs, 0, 0, 1).GetValueOrDefault(stat);
}
