/*
 * Changes the holder's hit points once by a share of its maximum: losses go through Deal, heals
 * are set directly.
 */
namespace Brindle.Battle;

public sealed class PercentAdjustHpBuffComponent : AdjustHpBuffComponent
{
    /// <summary>Of the holder's maximum: 0.1 takes a tenth, -0.1 heals one.</summary>
    public float Percent { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var holder = bi.Parent!;
        var amount = Truncation.ToInt32(Percent * holder.MaxHp);
        if (Percent > 0)
        {
            Deal(bi, battle, OpenHit(bi, amount));
            return;
        }

        // The amount is zero or negative here, so subtracting it heals: with Percent -0.25, MaxHp
        // 200 and Hp 180, the amount is -50 and the resulting 230 is capped at 200.
        holder.Hp = Math.Min(holder.Hp - amount, holder.MaxHp);
        Play(bi, battle, amount);
    }
}
