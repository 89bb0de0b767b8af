namespace Nightlore;

/// <summary>The part of the start that is done, from 0 to 1.</summary>
public sealed class GameInitializationProgressMessage(float part)
{
    public float Part { get; } = part;
}
