namespace Brindle.Battle;

/// <summary>The user may die. This isn't damage, so nothing can prevent it.</summary>
public sealed class ChanceToDieAbilityComponent : AbilityComponent
{
    public float Chance { get; set; }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        if (user.Battle!.Random.RandomNextDouble() < Chance)
        {
            user.Hp = 0;
            packet.AddEffectEntry(user.Id, user.Id, abilityEffect, user.MaxHp, 0);
        }
    }
}
