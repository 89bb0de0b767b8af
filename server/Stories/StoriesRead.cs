namespace Nightlore.Server;

/// <summary>What a player has read, by season, and which episodes have paid.</summary>
internal sealed class StoriesRead
{
    public Dictionary<string, HashSet<string>> Watched { get; set; } = [];
    public HashSet<string> Paid { get; set; } = [];
}
