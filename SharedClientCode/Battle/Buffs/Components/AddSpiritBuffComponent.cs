/*
 * Adjusts spirit once, through the holder, when the buff is applied.
 */
namespace Brindle.Battle;

public sealed class AddSpiritBuffComponent : BuffComponent
{
    public int Spirit { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle) => battle.AdjustSpirit(Spirit, bi.Parent!);
}
