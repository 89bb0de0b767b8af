namespace Brindle.Battle;

/// <summary>A battle fought on the player's own machine.</summary>
public sealed class BattleData
{
    public bool TeamOneIsPlayerLineup { get; set; }

    /// <summary>A <see cref="BattleLineupData"/>, used when the side is not the player's team.</summary>
    public string? TeamOneLineupOverride { get; set; }

    public bool TeamOneIsAi { get; set; }
    public bool TeamTwoIsPlayerLineup { get; set; }
    public string? TeamTwoLineupOverride { get; set; }
    public bool TeamTwoIsAi { get; set; }
    public string? Background { get; set; }

    public int BattleSeed { get; set; }
    public int BattlesToRun { get; set; }
    public int Team1TUPenalty { get; set; }
    public int Team2TUPenalty { get; set; }
    public int Team1Wins { get; set; }
    public int Team2Wins { get; set; }
}
