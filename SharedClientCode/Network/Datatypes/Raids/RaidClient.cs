namespace Duskmere;

/// <summary>One room of up to three players.</summary>
public sealed class RaidClient
{
    public string RaidName { get; set; } = null!;
    public string RaidID { get; set; } = null!;
    public Dictionary<string, bool>? UsersReady { get; set; }
    public string Creator { get; set; } = null!;

    /// <summary>User id to the characters that the member brings.</summary>
    public Dictionary<string, List<string>>? UserMobs { get; set; }

    /// <summary>A state replaces only older ones.</summary>
    public int StreamVersion { get; set; }

    public long MobMaxHp { get; set; }

    /// <summary>By member.</summary>
    public Dictionary<string, int>? Hits { get; set; }

    public bool Completed { get; set; }
    public bool HasPassword { get; set; }

    /// <summary>Known only to the server and the room's creator.</summary>
    [Secret]
    public string? Password { get; set; }

    public long MinPower { get; set; }
}
