namespace Nightlore.Server;

/// <summary>Who lives on a shard beside the players, and how they get on: "Server/Neighbours.json".</summary>
public sealed class NeighbourRules
{
    public int PeoplePerShard { get; set; }
    public int HousesPerShard { get; set; }

    /// <summary>They spread between these shares of the strength of the player whom a neighbour keeps up with.</summary>
    public double WeakestShare { get; set; }
    public double StrongestShare { get; set; }

    /// <summary>That of a player's first teams. Whoever grows beyond it leaves the neighbours behind, little by little...</summary>
    public double BeginnersStrength { get; set; }

    /// <summary>...by this part of the way, counted in tenfold strengths...</summary>
    public double LeftBehind { get; set; }

    /// <summary>...but not further than to this share, or nobody would be left to look up to.</summary>
    public double LeastKept { get; set; }

    /// <summary>The part of what they lack that they make up for in a day: who trains is ahead for the evening.</summary>
    public double MadeUpPerDay { get; set; }

    /// <summary>Nobody waits for a player who rests...</summary>
    public double GrowthAlonePerDay { get; set; }

    /// <summary>...but nobody goes further ahead than this, times the share, either.</summary>
    public double MostAhead { get; set; }

    public int FirstCharacters { get; set; }
    public int MostCharacters { get; set; }
    public int FirstLevel { get; set; }

    /// <summary>At the end of everything that the game has.</summary>
    public int LevelAtEnd { get; set; }
    public int RankAtEnd { get; set; }
    public int TowerFloorAtEnd { get; set; }

    public int HouseExpPerMemberAndDay { get; set; }
    public int HouseFamePerMemberAndDay { get; set; }

    /// <summary>By language.</summary>
    public Dictionary<string, NeighbourTexts> Texts { get; set; } = [];

    /// <summary>How much of a player's strength counts for those who follow.</summary>
    public double KeepingUpWith(double strength) => Math.Clamp(Math.Pow(Math.Max(1, strength / BeginnersStrength), -LeftBehind), LeastKept, 1);

    /// <summary>The strength that a neighbour heads for.</summary>
    public double ShareOf(int number)
    {
        // Steps of the golden ratio spread any number of people evenly, whoever comes first.
        var spread = number * 0.6180339887 % 1;
        return WeakestShare * Math.Pow(StrongestShare / WeakestShare, spread);
    }
}

public sealed class NeighbourTexts
{
    /// <summary>Those of one shard come first, then those of the next one with the same language.</summary>
    public List<string> Names { get; set; } = [];
    public List<string> Messages { get; set; } = [];

    /// <summary>On any story.</summary>
    public List<string> Comments { get; set; } = [];

    /// <summary>By story: on that one alone, instead.</summary>
    public Dictionary<string, List<string>> CommentsOn { get; set; } = [];

    /// <summary>What stands on a house's noticeboard.</summary>
    public List<string> Notices { get; set; } = [];
    /// <summary>In the same order as the names.</summary>
    public List<HouseText> Houses { get; set; } = [];
}

public sealed record HouseText(string Name, string Icon, string Intro);
