namespace Duskmere;

/// <summary>An extra stage of the conquest tower.</summary>
public sealed class ConquestChallengeClient
{
    public ConquestStageType StageType { get; set; }

    /// <summary>The tower's floor from which the stage is open.</summary>
    public long RequiredFloor { get; set; }

    public string Name { get; set; } = null!;
    public string? Package { get; set; }
    public string? PrePopup { get; set; }
    public string? PostPopup { get; set; }
}
