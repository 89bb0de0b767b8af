using System.Data.Common;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.App;

/// <summary>The world that a game brings along when it is told of no other. It runs beside the game's thread and ends with the game.</summary>
internal sealed class OwnWorld(string folder, string playerStart = "PlayerStart", bool repairs = false) : IDisposable
{
    private readonly Task<WorldServer> start = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world"), PlayerStart = playerStart, Repairs = repairs, Rehearses = true, Time = Duskmere.Clock.Current, Log = static x => Log.Info($"World: {x}"), LogFault = static x => Log.Error($"World: {x}") }));

    /// <summary>Waits until the world takes requests.</summary>
    /// <exception cref="UnusableFolderException">Says what to do.</exception>
    public string Address
    {
        get
        {
            try
            {
                return start.GetAwaiter().GetResult().Address;
            }
            catch (DamagedWorldException e)
            {
                throw new UnusableFolderException(e.Message);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or DbException)
            {
                throw new UnusableFolderException($"The world in {folder} can't be opened: {e.Message.TrimEnd('.')}. Is the disk full, or was a file changed? Mend that, or begin another world with --data FOLDER.");
            }
        }
    }

    public void Dispose()
    {
        if (start.IsCompletedSuccessfully)
            Task.Run(async () => await start.Result.DisposeAsync()).Wait();
    }
}
