namespace Brindle.Battle;

/// <summary>Marks a holder that stuns don't bother. Nothing asks it yet: an answer would change battles already computed.</summary>
public sealed class StunAbsorbBuffComponent : BuffComponent
{

}
