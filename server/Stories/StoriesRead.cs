namespace Nightlore.Server;

/// <summary>What a player has read, by family, which episodes have paid, and which were bought.</summary>
internal sealed class StoriesRead
{
    public Dictionary<string, HashSet<string>> Watched { get; set; } = [];
    public HashSet<string> Paid { get; set; } = [];

    /// <summary>Of past events.</summary>
    public Dictionary<string, HashSet<string>> Bought { get; set; } = [];
}
