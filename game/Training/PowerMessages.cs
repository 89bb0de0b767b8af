namespace Nightlore;

/// <summary>A character's power after a change, and before the first change of the same burst.</summary>
/// <param name="TotalPower">The player's, before the burst.</param>
public sealed record CharacterDeltaPowerChangedMessage(long Value, long BaseValue, long TotalPower, string CharacterModelType)
{
    public long Delta => Value - BaseValue;
}

/// <summary>The burst is over: the next change is compared anew.</summary>
public sealed class CharacterDeltaStopWatchingMessage;
