using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's folders for worlds that run elsewhere, one for each address, beside that of the game's own world.</summary>
public sealed class WorldFolders
{
    private const string Name = "worlds";

    /// <summary>The folder of the game's own world.</summary>
    public string Home { get; set; } = DataFolder.Default;

    /// <summary>Where the same player may have an account in a world that now answers at another address.</summary>
    public IReadOnlyList<string> Others { get; set; } = [];

    /// <param name="home">The folder of the game's own world.</param>
    public static string For(Uri server, string home)
    {
        // This machine has two names. Whoever has used both before keeps both accounts.
        string[] hosts = server.IsLoopback ? [server.Host, "127.0.0.1", "localhost"] : [server.Host];
        var folders = hosts.Select(x => Path.Combine(home, Name, $"{x}-{server.Port}")).ToArray();
        return folders.FirstOrDefault(static x => File.Exists(Path.Combine(x, PlayerSave.SaveFile))) ?? folders.FirstOrDefault(Directory.Exists) ?? folders[0];
    }

    public static IReadOnlyList<string> FindOthers(string home, string own)
    {
        var worlds = Path.Combine(home, Name);
        return [.. (Directory.Exists(worlds) ? Directory.GetDirectories(worlds) : []).Prepend(home).Where(x => x != own)];
    }
}
