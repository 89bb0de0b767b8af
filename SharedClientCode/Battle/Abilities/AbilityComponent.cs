namespace Brindle.Battle;

public abstract class AbilityComponent : BaseComponent
{
    /// <summary>
    /// Does this component's part of a use. What it reports joins <paramref name="packet"/>, which the view already holds.
    /// </summary>
    public abstract void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet);
}
