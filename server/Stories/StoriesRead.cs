namespace Nightlore.Server;

/// <summary>What a player has read, by family, which episodes have paid, and which were bought.</summary>
internal sealed class StoriesRead
{
    public Dictionary<string, HashSet<string>> Watched { get; set; } = [];
    public HashSet<string> Paid { get; set; } = [];

    /// <summary>Of past events.</summary>
    public Dictionary<string, HashSet<string>> Bought { get; set; } = [];

    /// <summary>The first night was a single episode once. Whoever has read that has read, and was paid for, all of the night.</summary>
    public static StoriesRead Of(Player player, Call call)
    {
        var read = call.World.Get<StoriesRead>(player.Uid);
        if (read.Watched.GetValueOrDefault("LowWater")?.Remove("LateArrival") == true && call.Content.Seasons.FirstOrDefault(static x => x.Name == "Pro") is { Events: { } night })
        {
            read.Watched["Pro"] = [.. night.Select(static x => x.Name)];
            read.Paid.UnionWith(night.Select(static x => $"Pro/{x.Name}"));
        }
        return read;
    }
}
