namespace Nightlore.Server;

/// <summary>The houses that are fighting now. It is a record of its own and small, since every sync reads it for the red dots.</summary>
public sealed class WarNight
{
    public HashSet<string> Houses { get; set; } = [];

    public static void Note(string instance, IReadOnlyCollection<string> houses, World world)
    {
        if (world.Get<WarNight>(instance) is var night && night.Houses.SetEquals(houses))
            return;
        night.Houses = [.. houses];
        world.Store(instance, night);
    }

    public static bool IsOnFor(Player player, World world) =>
        player.ProfileSeen.Gid is { } house && world.See<WarNight>($"{player.ProfileSeen.Shard}")?.Houses.Contains(house) == true;

    public static bool IsOnInClusterFor(Player player, Call call) =>
        player.ProfileSeen.Gid is { } house && ClusterWars.InstanceOf(house, player, call) is { } instance
            && call.World.See<WarNight>(instance)?.Houses.Contains(house) == true;
}
