using System.Text.Json.Nodes;
using Duskmere;

namespace Nightlore.Server;

/// <summary>One war: what everybody sees, and what only the server knows. It is stored under the war's name.</summary>
public sealed class WarBook : IPassedOn
{
    /// <summary>What everybody sees, as it was told last.</summary>
    internal JsonNode? Told { get; set; }

    public WarClient Client { get; set; } = new() { Castles = [], AttacksRemainingByGuild = [], PlatoonInstances = [] };
    public WarCachedDataClient Cached { get; set; } = new();
    public WarClientCosmetics Cosmetics { get; set; } = new() { Users = [], Guilds = [] };

    /// <summary>All that was due until then has happened.</summary>
    public long At { get; set; }

    /// <summary>Counts the maps since the first war.</summary>
    public long Period { get; set; }

    /// <summary>When the present day of the war began.</summary>
    public long Morning { get; set; }

    public long PhaseEnds { get; set; }
    public Dictionary<string, WarHouse> Houses { get; set; } = [];
    public Dictionary<string, WarPerson> People { get; set; } = [];

    /// <summary>By team: the wins that still tire it.</summary>
    public Dictionary<string, int> Wins { get; set; } = [];

    /// <summary>When houses will declare, each once.</summary>
    public List<WarMoment> Declarations { get; set; } = [];

    /// <summary>When neighbours will look in to send their teams.</summary>
    public List<WarMoment> Visits { get; set; } = [];

    /// <summary>How the houses stood when the last war ended.</summary>
    public List<string> LastRanking { get; set; } = [];

    public long ScoresToldAt { get; set; }
}

/// <param name="Who">A house or a neighbour.</param>
public sealed record WarMoment(long At, string Who);

public sealed class WarHouse
{
    /// <summary>Of equals in score and castles, the older house is first.</summary>
    public long Since { get; set; }

    public ulong Score { get; set; }

    /// <summary>The share of its neighbours who come tonight.</summary>
    public double Mood { get; set; } = 0.7;

    /// <summary>By the house that took castles away.</summary>
    public Dictionary<string, double> Grudges { get; set; } = [];

    /// <summary>A player who was here lately belongs to it.</summary>
    public bool HasPlayer { get; set; }

    /// <summary>A player has given an order today.</summary>
    public bool IsCalled { get; set; }

    /// <summary>What its neighbours have written about the war today.</summary>
    public int LinesToday { get; set; }
}

public sealed class WarPerson
{
    public bool IsNeighbour { get; set; }

    /// <summary>Was here in the last days.</summary>
    public bool IsAround { get; set; }

    /// <summary>The house for which this player has given orders in this war.</summary>
    public string? FightsFor { get; set; }

    public int DaysPlayed { get; set; }

    /// <summary>Has given an order today. From then on the teams hold.</summary>
    public bool HasOrdered { get; set; }
}
