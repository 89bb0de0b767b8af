namespace Brindle.Battle;

/// <summary>A change that waits for the end of the step.</summary>
public interface IBetweenStepAction
{
    void PerformAction(Battle battle);
}
