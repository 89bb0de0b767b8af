namespace Nightlore;

/// <summary>What is said below the result: it fits how the fight went.</summary>
public static class BattleRemark
{
    private const int LinesEach = 3;

    /// <summary>Most fights end without a loss, or with a few.</summary>
    private const int LinesOfUsualVictory = 9;

    /// <summary>The same fight, watched again, ends with the same words. Guests have their own; whoever lost to one is told once more what it was about.</summary>
    public static string KeyFor(bool isWon, BattleSummary? summary)
    {
        if (summary?.Guest is { } guest)
            return $"{guest}{(isWon ? "Remark" : "Hint")}";
        var manner = summary is null ? "" : isWon ? Victory(summary) : Defeat(summary.Ending);
        // From floor to floor, and from one attempt to the next, all lines have their turn.
        var turn = summary?.Step is { } step ? step.NextFloor + step.Losses : summary?.Damage ?? 0;
        var line = turn % (isWon && manner is "" or "Unhurt" ? LinesOfUsualVictory : LinesEach) + 1;
        return $"Battle{(isWon ? "Won" : "Lost")}{manner}{line}";
    }

    private static string Victory(BattleSummary summary) => summary.Ending switch
    {
        _ when summary.Step is { Losses: > 0 } => "AtLast",
        { Own: > 1 } all when all.OwnFallen == all.Own - 1 => "Alone",
        { OwnFallen: > 0 } some when some.OwnFallen * 2 >= some.Own => "Narrowly",
        { OwnFallen: 0 } => "Unhurt",
        _ => "",
    };

    private static string Defeat(BattleEnding ending) => ending switch
    {
        { FoesFallen: 0 } => "Clearly",
        { Foes: > 1 } when ending.FoesFallen == ending.Foes - 1 => "Narrowly",
        _ => "",
    };
}
