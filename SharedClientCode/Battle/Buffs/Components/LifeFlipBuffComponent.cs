namespace Brindle.Battle;

/// <summary>Gives the holder as many hit points as it had lost, but at least one.</summary>
public sealed class LifeFlipBuffComponent : AdjustHpBuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var holder = bi.Parent!;
        var goal = Math.Max(1, Truncation.ToInt32((1f - (float)holder.Hp / holder.MaxHp) * holder.MaxHp));
        var loss = holder.Hp - goal;
        if (loss > 0)
        {
            Deal(bi, battle, Hit(bi, loss));
        }
        else if (loss < 0)
        {
            holder.Hp = goal;
            Play(bi, battle, loss);
        }
    }
}
