namespace Nightlore.Server;

/// <summary>What players write for others to read.</summary>
internal enum Writing
{
    PlayerName,
    HouseName,

    /// <summary>The text below a player's name.</summary>
    Motto,
    Message,
    Comment,

    /// <summary>How a house introduces itself.</summary>
    HousePage,

    /// <summary>For the members of a house.</summary>
    HouseNote,
}
