/*
 * Adds Amount to the delay of a stun on the holder: 30 with an Amount of -50 gives -20, which
 * StunBuffComponent queues as a push forward.
 */
namespace Brindle.Battle;

public sealed class StunModifyBuffComponent : BuffComponent
{
    public int Amount { get; set; }

    public override int ModifyStunAmount(BuffInstance bi, Battle battle, int amount) => amount + Amount;
}
