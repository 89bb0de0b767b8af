/*
 * Queues its own removal when the holder is reported as damaged, whatever the amount. With
 * IgnoreSelfDamage, damage that the holder did to itself leaves the buff in place.
 */
namespace Brindle.Battle;

public sealed class RemoveOnHurtBuffComponent : BuffComponent
{
    public bool IgnoreSelfDamage { get; set; }

    public override void NotifyTookDamage(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, long amount, List<string>? flags)
    {
        if (target == bi.Parent && !(source == bi.Parent && IgnoreSelfDamage))
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }
    }
}
