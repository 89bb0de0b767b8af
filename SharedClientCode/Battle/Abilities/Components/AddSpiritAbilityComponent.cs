/*
 * Calls Battle.AdjustSpirit for the user once per qualifying target and reports each call in the
 * packet. With Spirit 2 and three such targets, that is three adjustments of 2.
 */
namespace Brindle.Battle;

/// <summary>Gives the user spirit, once for each target that qualifies.</summary>
public sealed class AddSpiritAbilityComponent : AbilityComponent
{
    public int Spirit { get; set; }
    public string? TargetCondition { get; set; }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        var battle = user.Battle!;
        foreach (var target in targets)
        {
            // Without a condition every target qualifies.
            if (TargetCondition == null || battle.GetMonsterCondition(TargetCondition).IsConditionMet(target, battle))
            {
                battle.AdjustSpirit(Spirit, user);
                // The entry belongs to the target, with damage 0, although the spirit goes to the
                // user.
                packet.AddEffectEntry(target.Id, user.Id, abilityEffect, 0, target.Hp);
            }
        }
    }
}
