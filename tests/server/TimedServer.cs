using Nightlore.Server;

namespace Nightlore.Tests;

/// <summary>A world server whose clock stands still at that moment. It says what it does, line by line.</summary>
internal static class TimedServer
{
    /// <param name="copies">It writes one copy of the world after the other.</param>
    public static async Task<int> RunAsync(long seconds, string data, bool copies)
    {
        var time = new ManualTime { Now = DateTimeOffset.FromUnixTimeSeconds(seconds) };
        await using var server = await WorldServer.StartAsync(new() { Data = data, Time = time, Chance = Chance.From(TestWorld.Seed), JobPatience = 1, Log = Console.WriteLine });
        Console.WriteLine($"ready {server.Address}");
        while (copies)
            server.BackUp();
        await new TaskCompletionSource().Task;
        return 0;
    }
}
