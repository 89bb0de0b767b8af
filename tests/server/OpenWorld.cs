using System.Globalization;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Tests;

/// <summary>A world's file without a server, and one transaction on it.</summary>
internal sealed class OpenWorld : IAsyncDisposable
{
    public const string Uid = "ME";

    private readonly DirectoryInfo data = Directory.CreateTempSubdirectory("world");
    private readonly WorldFile file;
    private readonly WorldContent content;

    private OpenWorld(WorldContent content)
    {
        this.content = content;
        file = new(Path.Combine(data.FullName, "world.db"));
    }

    public World World { get; private set; } = null!;

    public static async Task<OpenWorld> CreateAsync(WorldContent content)
    {
        var world = new OpenWorld(content);
        world.World = await world.file.OpenExclusiveAsync();
        world.World.Store(Uid, new UserDataIncidental { Uid = Uid, Shard = 1 });
        return world;
    }

    public Topics Topics => new(file);

    public Call Call => new(World, content, WorldKey.Open(Path.Combine(data.FullName, "world.key")), Chance.From(TestWorld.Seed), Uid);

    /// <summary>The player at noon of that day.</summary>
    public Player PlayerAt(string day) =>
        new(Uid, World, content, new DateTimeOffset(DateTime.Parse(day, CultureInfo.InvariantCulture), TimeSpan.FromHours(-12)).ToUnixTimeSeconds());

    public ValueTask DisposeAsync()
    {
        World.Dispose();
        file.Dispose();
        data.Delete(recursive: true);
        return ValueTask.CompletedTask;
    }
}
