namespace Duskmere;

/// <summary>What changes about a message after it was posted. Replaced as a whole.</summary>
public sealed class ChatVariable
{
    public long CreationTime { get; set; }
    public string Id { get; set; } = null!;

    /// <summary>User ids of those who like the message.</summary>
    public HashSet<string>? Likes { get; set; }

    public string Source { get; set; } = null!;
    public int Version { get; set; }
    public GiveStonesData? GiveStonesData { get; set; }
}
