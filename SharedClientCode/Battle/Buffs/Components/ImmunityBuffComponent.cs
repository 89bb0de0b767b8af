namespace Brindle.Battle;

/// <summary>Refuses buffs by their stack name, from friends and enemies alike.</summary>
public sealed class ImmunityBuffComponent : BuffComponent
{
    public List<string?>? StackNames { get; set; }

    public override bool AllowBuffApply(BuffInstance bi, Battle battle, Buff applyingBuff, BattleMonsterInstance source)
    {
        return StackNames?.Contains(applyingBuff.StackName) != true;
    }
}
