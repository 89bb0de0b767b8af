/*
 * Heals each target by HealScalar times the user's chosen stat, never above the target's MaxHp.
 */
namespace Brindle.Battle;

public sealed class HealAbilityComponent : AbilityComponent
{
    public BattleStats StatToUse { get; set; }
    public float HealScalar { get; set; }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        foreach (var target in targets)
        {
            var heal = Truncation.ToInt64(HealScalar * user.GetCachedStat(StatToUse));
            target.Hp = Math.Min(target.Hp + heal, target.MaxHp);
            // Healing is reported as negative damage and before the cap: 50 healed at 80 of 100
            // gives Hp 100 and an entry of -50.
            packet.AddEffectEntry(target.Id, user.Id, abilityEffect, -heal, target.Hp);
        }
    }
}
