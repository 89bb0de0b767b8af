namespace Brindle.Battle;

/// <summary>A piece of the battle that leads to the next piece.</summary>
public abstract class BattleStep(Battle battle)
{
    protected readonly Battle battle = battle;

    /// <summary>Performs the step and tells what follows; none when the battle waits for the player or is over.</summary>
    public abstract BattleStep? DoStep();

    /// <summary>This step, or one that has to run before it makes sense.</summary>
    internal virtual BattleStep OrWhatComesFirst() => this;
}
