namespace Duskmere;

/// <summary>What a war's topic carries: the difference between two states, as compressed JSON.</summary>
public sealed class WarStreamPacket
{
    /// <summary>Turns the previous state into the new one.</summary>
    public byte[]? DiffFromLastFinalState { get; set; }

    /// <summary>On top of the new state: what to show until the next update.</summary>
    public byte[]? OptionalDiffFromInterimState { get; set; }
}
