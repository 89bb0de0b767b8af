using System.Security.Cryptography;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.App;

/// <summary>The world that a game brings along when it is told of no other. It runs beside the game's thread and ends with the game.</summary>
internal sealed class OwnWorld(string folder, string playerStart = "PlayerStart", bool repairs = false) : IDisposable
{
    private readonly Task<WorldServer> start = Task.Run(() => WorldServer.StartAsync(new() { Invitation = Invitation, Data = Path.Combine(folder, "world"), PlayerStart = playerStart, Repairs = repairs, Rehearses = true, Time = Duskmere.Clock.Current, Log = static x => Log.Info($"World: {x}"), LogFault = static x => Log.Error($"World: {x}") }));

    /// <summary>Of this run. Nobody else on the machine fills the world with accounts.</summary>
    public static string Invitation { get; } = RandomNumberGenerator.GetHexString(32);

    /// <summary>Waits until the world takes requests.</summary>
    public string Address => start.GetAwaiter().GetResult().Address;

    public void Dispose()
    {
        if (start.IsCompletedSuccessfully)
            Task.Run(async () => await start.Result.DisposeAsync()).Wait();
    }
}
