using Duskmere;

namespace Nightlore.Server;

/// <summary>Whose houses are fighting right now. Every look at the red dots asks for it, so it is small.</summary>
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
        player.ProfileSeen.Gid is { } house && ClusterWars.InstanceOf(house, player, call) is { } instance && call.World.See<WarNight>(instance)?.Houses.Contains(house) == true;
}
