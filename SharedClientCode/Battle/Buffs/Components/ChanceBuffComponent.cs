namespace Brindle.Battle;

public abstract class ChanceBuffComponent : TriggeredBuffComponent
{
    public float ChanceToTrigger { get; set; } = 1;

    /// <summary>One draw, even when it can only succeed.</summary>
    protected bool Triggers(Battle battle) => battle.Random.RandomNextDouble() < ChanceToTrigger;
}
