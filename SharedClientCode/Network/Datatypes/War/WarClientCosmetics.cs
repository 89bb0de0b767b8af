namespace Duskmere;

/// <summary>Names and faces of everyone who takes part in a war.</summary>
public sealed class WarClientCosmetics
{
    public int Day { get; set; }

    /// <summary>By user id.</summary>
    public Dictionary<string, WarUserDetails>? Users { get; set; }

    /// <summary>By guild id.</summary>
    public Dictionary<string, WarGuildDetails>? Guilds { get; set; }
}
