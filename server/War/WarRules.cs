using Duskmere;

namespace Nightlore.Server;

/// <summary>The rules of the war between houses, from "Server/War.json".</summary>
public sealed class WarRules
{
    /// <summary>Start of each phase, in seconds since the war's day began.</summary>
    public Dictionary<WarPhase, long> PhaseStarts { get; set; } = [];

    /// <summary>Seconds between two fights over one castle.</summary>
    public int SecondsPerFight { get; set; }

    /// <summary>Seconds for which a castle can't be attacked after it was taken.</summary>
    public int ProtectionSeconds { get; set; }

    /// <summary>Bonus of defenders for each point of their castle.</summary>
    public double Walls { get; set; }

    /// <summary>Share of a team's wins that still weaken it on the next day.</summary>
    public double TirednessKept { get; set; }

    /// <summary>Number of castles by their points. Each kind forms a ring around the middle of the lake.</summary>
    public Dictionary<int, int> CastlesByPoints { get; set; } = [];
    public Dictionary<int, int> ClusterCastlesByPoints { get; set; } = [];

    /// <summary>Number of a shard's houses that take part, the best ones. There are about two dozen castles.</summary>
    public int MostHouses { get; set; }

    public int ScorePerPointAndDay { get; set; }
    public int ScorePerWin { get; set; }
    public int DaysPlayedToShare { get; set; }

    /// <summary>What comes at the end of the war, by the last place that gets it.</summary>
    public Dictionary<int, Prize> WeekByPlace { get; set; } = [];

    public MoodRules Mood { get; set; } = new(0, 0, 0);
    public TargetRules Targets { get; set; } = new(0, 0, 0, 0, 0, 0, 0);

    /// <param name="Letter">The kind of letter with which the package comes.</param>
    public sealed record Prize(string Package, string Letter);

    /// <param name="Least">Smallest share of a house's neighbours who fight on a night.</param>
    /// <param name="Calls">Share of the absent neighbours who come after all, because a player has given an order.</param>
    public sealed record MoodRules(double Least, double Most, double Calls);

    /// <summary>What makes a castle worth an attack, in points.</summary>
    /// <param name="Grudge">For a castle whose owner has taken one from the house lately.</param>
    /// <param name="OnlyCastle">Subtracted if the owner has no other castle.</param>
    /// <param name="Whim">Upper limit of the part that is drawn by chance.</param>
    /// <param name="Least">A house that owns a castle attacks none that is worth less.</param>
    /// <param name="Home">How much more a house's own castle counts than one that it attacks.</param>
    public sealed record TargetRules(double Free, double Grudge, double Leader, double OnlyCastle, double Whim, double Least, double Home);
}
