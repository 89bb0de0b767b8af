namespace Brindle.Battle;

public sealed class InstantDeathBuffComponent : AdjustHpBuffComponent
{
    /// <summary>A buff that prevents death may save the holder.</summary>
    public bool AllowBlockDeath { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        Deal(bi, battle, Hit(bi, bi.Parent!.Hp) with { ForceAllowDeath = !AllowBlockDeath });
    }
}
