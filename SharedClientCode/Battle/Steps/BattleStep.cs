namespace Brindle.Battle;

/// <summary>A piece of the battle that leads to the next piece.</summary>
public abstract class BattleStep(Battle battle)
{
    protected readonly Battle battle = battle;

    /// <summary>Performs the step and returns the next one; null when the battle waits for the player or is over.</summary>
    public abstract BattleStep? DoStep();

    /// <summary>Returns this step, or another one that must run before it.</summary>
    internal virtual BattleStep OrWhatComesFirst() => this;
}
