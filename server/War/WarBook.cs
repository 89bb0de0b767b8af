using System.Text.Json.Nodes;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The record of one war: the part that everybody sees, and what only the server knows. Stored under the war's name.</summary>
public sealed class WarBook : IPassedOn
{
    /// <summary>The public state as it was published last.</summary>
    internal JsonNode? Told { get; set; }

    public WarClient Client { get; set; } = new() { Castles = [], AttacksRemainingByGuild = [], PlatoonInstances = [] };
    public WarCachedDataClient Cached { get; set; } = new();
    public WarClientCosmetics Cosmetics { get; set; } = new() { Users = [], Guilds = [] };

    /// <summary>Time until which everything due has happened.</summary>
    public long At { get; set; }

    /// <summary>Number of the war, counted from the first one.</summary>
    public long Period { get; set; }

    /// <summary>Start of the war's present day.</summary>
    public long Morning { get; set; }

    /// <summary>The morning of the last day for which houses and players were listed. Missed days go on with the same list.</summary>
    public long Listed { get; set; }

    public long PhaseEnds { get; set; }
    public Dictionary<string, WarHouse> Houses { get; set; } = [];
    public Dictionary<string, WarPerson> People { get; set; } = [];

    /// <summary>By team: number of wins that still weaken it.</summary>
    public Dictionary<string, int> Wins { get; set; } = [];

    /// <summary>Times at which houses will declare without a player.</summary>
    public List<WarMoment> Declarations { get; set; } = [];

    /// <summary>Times at which neighbours will send their teams.</summary>
    public List<WarMoment> Visits { get; set; } = [];

    /// <summary>The ranking at the end of the last war.</summary>
    public List<string> LastRanking { get; set; } = [];

    public long ScoresToldAt { get; set; }
}

/// <param name="Who">Id of a house or a neighbour.</param>
public sealed record WarMoment(long At, string Who);

public sealed class WarHouse
{
    /// <summary>Start of the oldest membership. Of houses with equal scores, the older one is first.</summary>
    public long Since { get; set; }

    public ulong Score { get; set; }

    /// <summary>Share of the house's neighbours who fight tonight.</summary>
    public double Mood { get; set; } = 0.7;

    /// <summary>How much the house wants revenge, by the house that took its castles.</summary>
    public Dictionary<string, double> Grudges { get; set; } = [];

    /// <summary>True if a member is a player who was online lately.</summary>
    public bool HasPlayer { get; set; }

    /// <summary>True if a player has given an order today.</summary>
    public bool IsCalled { get; set; }

    /// <summary>Number of lines that neighbours have written about the war today.</summary>
    public int LinesToday { get; set; }
}

public sealed class WarPerson
{
    public bool IsNeighbour { get; set; }

    /// <summary>True if the player was online in the last days.</summary>
    public bool IsAround { get; set; }

    /// <summary>
    /// The house whose castles pay tonight: where the player lived this morning, or has moved in since without having given orders for another one in this war.
    /// Empty for none; older wars don't have it.
    /// </summary>
    public string? Home { get; set; }

    /// <summary>The house for which the player has given orders in this war.</summary>
    public string? FightsFor { get; set; }

    public int DaysPlayed { get; set; }

    /// <summary>True if the player has given an order today.</summary>
    public bool HasOrdered { get; set; }
}
