using Nightlore.Server;

namespace Nightlore.Tests;

/// <summary>A world server whose clock stands still at a given time. It prints what it does, line by line.</summary>
internal static class TimedServer
{
    /// <param name="copies">Whether it writes copies of the world, one after the other.</param>
    public static async Task<int> RunAsync(long seconds, string data, bool copies)
    {
        var time = new ManualTime { Now = DateTimeOffset.FromUnixTimeSeconds(seconds) };
        await using var server =
            await WorldServer.StartAsync(new() { Data = data, Time = time, Chance = Chance.From(TestWorld.Seed), JobPatience = 1, Log = Console.WriteLine });
        Console.WriteLine($"ready {server.Address}");
        while (copies)
            server.BackUp();
        await new TaskCompletionSource().Task;
        return 0;
    }
}
