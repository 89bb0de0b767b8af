/*
 * Takes a fixed Amount through OpenHit and Deal as soon as the buff is applied.
 */
namespace Brindle.Battle;

public sealed class FlatAdjustHpBuffComponent : AdjustHpBuffComponent
{
    public int Amount { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle) => Deal(bi, battle, OpenHit(bi, Amount));
}
