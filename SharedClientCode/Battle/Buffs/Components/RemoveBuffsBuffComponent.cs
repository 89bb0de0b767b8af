/*
 * Walks the holder's buffs when applied and queues a removal for each match, from the last one
 * held to the first.
 */
namespace Brindle.Battle;

/// <summary>Ends the holder's other buffs of these stack names.</summary>
public sealed class RemoveBuffsBuffComponent : BuffComponent
{
    public List<string?>? StackNames { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var held = bi.Parent!.Buffs;
        for (var i = held.Count - 1; i >= 0; i--)
        {
            // A null list matches nothing, while a null entry matches buffs without a stack name.
            // The buff passes over itself even if its own name is listed.
            if (held[i] != bi && StackNames?.Contains(held[i].Buff!.StackName) == true)
            {
                battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(held[i]));
            }
        }
    }
}
