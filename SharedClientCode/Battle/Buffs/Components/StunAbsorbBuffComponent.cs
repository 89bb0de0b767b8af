namespace Brindle.Battle;

/// <summary>
/// Marks a holder that stuns should not affect. Not used yet, because an effect would change the results of battles that were already computed.
/// </summary>
public sealed class StunAbsorbBuffComponent : BuffComponent
{

}
