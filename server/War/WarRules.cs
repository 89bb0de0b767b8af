using Duskmere;

namespace Nightlore.Server;

/// <summary>How houses fight over castles: "Server/War.json".</summary>
public sealed class WarRules
{
    /// <summary>In seconds since the war's day began.</summary>
    public Dictionary<WarPhase, long> PhaseStarts { get; set; } = [];

    /// <summary>Between two fights over one castle.</summary>
    public int SecondsPerFight { get; set; }

    /// <summary>Nobody attacks a castle for so long after it was taken.</summary>
    public int ProtectionSeconds { get; set; }

    /// <summary>How much stronger defenders are for each point of their castle.</summary>
    public double Walls { get; set; }

    /// <summary>What a night leaves of the wins that tire a team.</summary>
    public double TirednessKept { get; set; }

    /// <summary>From the shore to the middle of the lake: each ring has its points.</summary>
    public Dictionary<int, int> CastlesByPoints { get; set; } = [];
    public Dictionary<int, int> ClusterCastlesByPoints { get; set; } = [];

    /// <summary>Of a shard, the best take part: there are some two dozen castles to win.</summary>
    public int MostHouses { get; set; }

    public int ScorePerPointAndDay { get; set; }
    public int ScorePerWin { get; set; }
    public int DaysPlayedToShare { get; set; }

    /// <summary>Packages at the war's end, by the last place that gets them.</summary>
    public Dictionary<int, string> WeekByPlace { get; set; } = [];

    public MoodRules Mood { get; set; } = new(0, 0, 0);
    public TargetRules Targets { get; set; } = new(0, 0, 0, 0, 0, 0, 0);

    /// <param name="Least">Of a house's neighbours, the share who come on any night.</param>
    /// <param name="Calls">Of those who would stay away, the share who come because a player has given an order.</param>
    public sealed record MoodRules(double Least, double Most, double Calls);

    /// <summary>What makes a castle worth declaring on, in points.</summary>
    /// <param name="Grudge">For one that the owner took from us today. It fades.</param>
    /// <param name="OnlyCastle">Held back where the owner has no other.</param>
    /// <param name="Whim">At most, drawn anew each time.</param>
    /// <param name="Least">Below that, a house that holds something stays at home.</param>
    /// <param name="Home">How much more a castle of one's own counts than one to win.</param>
    public sealed record TargetRules(double Free, double Grudge, double Leader, double OnlyCastle, double Whim, double Least, double Home);
}
