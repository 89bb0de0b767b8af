/*
 * Puts every buff of a list on each target, or on the user alone, after a chance roll and an
 * optional condition. Each target is judged separately, and its effect entry follows its buffs.
 */
namespace Brindle.Battle;

public sealed class ApplyBuffAbilityComponent : AbilityComponent
{
    public List<string>? Buffs { get; set; }

    /// <summary>A monster condition that a target must meet.</summary>
    public string? ApplyCondition { get; set; }

    public float ChanceToApply { get; set; } = 1;
    public bool OverrideTargetToSelf { get; set; }
    public bool NoAbilityEffect { get; set; }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        var battle = user.Battle!;
        foreach (var target in OverrideTargetToSelf ? [user] : targets)
        {
            // The roll comes before the condition, so each target costs one draw whether or not it
            // qualifies, and a failed roll counts as a miss even for a target the condition would
            // exclude. At 0.25, a draw of 0.2 passes and 0.25 misses.
            if (battle.Random.RandomNextDouble() >= ChanceToApply)
            {
                packet.AddMiss(target.Id);
                continue;
            }

            if (ApplyCondition != null && !battle.GetMonsterCondition(ApplyCondition).IsConditionMet(target, battle))
            {
                // An unmet condition is passed over silently, unlike a failed roll.
                continue;
            }

            if (Buffs == null)
            {
                battle.LogError($"Ability {ability.Name} tried to apply buff but it was null");
                continue;
            }

            foreach (var buff in Buffs)
            {
                battle.ApplyBuff(buff, target, user);
            }

            if (!NoAbilityEffect)
            {
                packet.AddEffectEntry(target.Id, user.Id, abilityEffect, 0, target.Hp);
            }
        }
    }
}
