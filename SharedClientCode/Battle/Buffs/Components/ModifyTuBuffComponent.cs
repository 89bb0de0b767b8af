namespace Brindle.Battle;

/// <summary>Makes the holder's abilities quicker or slower.</summary>
public sealed class ModifyTuBuffComponent : BuffComponent
{
    public float Scalar { get; set; } = 1;

    public override int ModifyTuAmount(BuffInstance bi, int tu)
    {
        return tu == 0 ? 0 : Truncation.ToInt32(MathF.Max(1f, Scalar * tu));
    }
}
