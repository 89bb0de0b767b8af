using System.Security.Cryptography;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.App;

/// <summary>The world server inside the game's process. It runs on threads of its own and ends with the game.</summary>
internal sealed class OwnWorld(string folder, string playerStart = "PlayerStart", bool repairs = false) : IDisposable
{
    private readonly Task<WorldServer> start = Task.Run(
        () => WorldServer.StartAsync(new()
        {
            Invitation = Invitation, Data = Path.Combine(folder, "world"), PlayerStart = playerStart, Repairs = repairs,
            WarmsUp = true, Time = Duskmere.Clock.Current, Log = static x => Log.Info($"World: {x}"), LogFault = static x => Log.Error($"World: {x}")
        }));

    /// <summary>A secret of this run, so that no other program on the machine can create accounts.</summary>
    public static string Invitation { get; } = RandomNumberGenerator.GetHexString(32);

    /// <summary>Waits until the server takes requests.</summary>
    public string Address => start.GetAwaiter().GetResult().Address;

    public void Dispose()
    {
        if (start.IsCompletedSuccessfully)
            Task.Run(async () => await start.Result.DisposeAsync()).Wait();
    }
}
