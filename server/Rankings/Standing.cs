namespace Nightlore.Server;

/// <summary>The lists in which the players of a shard are ranked or found.</summary>
public enum Standing
{
    /// <summary>Names, in lower case.</summary>
    Name,

    /// <summary>Names, in a form that is the same for all that look alike.</summary>
    Look,
    Exp,
    TotalPower,

    /// <summary>The power of the strongest main team; the note is its number from 0.</summary>
    Team,

    /// <summary>One list for each character of the highest rarity.</summary>
    Character,
    TowerFloor,
    Arena,
    ClusterArena,

    /// <summary>Points; one list for each week's event.</summary>
    Event,

    HouseExp,
    HousePower,
    HouseFame,
    HouseFameYesterday,

    /// <summary>As it was when the day began.</summary>
    HouseFameMidnight,

    /// <summary>The strength of the team that defends a player in the arena. It predicts fights better than the total power.</summary>
    Defence,

    /// <summary>The total power of real players.</summary>
    Players,
    Neighbours,
}
