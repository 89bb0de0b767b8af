/*
 * Takes Reduction off the DurationLeft of a buff that is being applied: 5 with a Reduction of 2
 * leaves 3.
 */
namespace Brindle.Battle;

public sealed class ReduceBuffDurationBuffComponent : BuffComponent
{
    public int Reduction { get; set; }
    public List<string>? StackNames { get; set; }

    public override void ModifyBuffDuration(BuffInstance bi, Battle battle, BuffInstance applyingBuff)
    {
        applyingBuff.DurationLeft -= Reduction;
    }
}
