namespace Brindle.Battle;

public sealed class FixedPercentAdjustHpBuffComponent : AdjustHpBuffComponent
{
    /// <summary>The part of the maximum that the holder is brought down to.</summary>
    public float Percent { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var goal = Truncation.ToInt32(Percent * bi.Parent!.MaxHp);
        Deal(bi, battle, OpenHit(bi, bi.Parent.Hp - goal));
    }
}
