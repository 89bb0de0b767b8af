namespace Nightlore.Server;

/// <summary>In what everybody of a shard is compared or found. Each is a list of the world.</summary>
public enum Standing
{
    /// <summary>As text, in small letters.</summary>
    Name,

    /// <summary>As text: what could be taken for each other is the same.</summary>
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

    /// <summary>How strong those are who defend a player in the arena. Others than the power of all, it tells who would win.</summary>
    Defence,

    /// <summary>The power of those who aren't neighbours.</summary>
    Players,
    Neighbours,
}
