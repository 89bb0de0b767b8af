namespace Brindle.Battle;

public record struct BuffInstanceData
{
    public Buff? Buff { get; set; }
    public string? ModelType { get; set; }
    public int DurationLeft { get; set; }
    public int TimeInBattle { get; set; }
    public int TurnsInBattle { get; set; }

    /// <summary>The buff has no condition for its icon, or the holder met it.</summary>
    public bool ShowIconConditionMet { get; set; }
}
