using System.Collections.Concurrent;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The whole game, from its boot scene on.</summary>
public sealed class BootTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("nightlore-").FullName;
    private readonly Host host = new();
    private readonly GalleryScene scene;
    private readonly ConcurrentQueue<string> log = [];

    public BootTests()
    {
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        ContentFolder.Use(host, ContentFolder.Find());
        host.Part<DataFolder>().Path = folder;
        host.Part<GameLog>().Logger.Output = x => log.Enqueue(x.Text);
        host.Part<WorldAddress>().Address = "http://127.0.0.1:9/";
        scene = new(host);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private void Until(Func<bool> condition)
    {
        using var pause = new ManualResetEvent(false);
        for (var frames = 0; !condition(); frames++)
        {
            if (frames > 5000)
                throw new TimeoutException(string.Join('\n', log));
            host.Step();
            pause.WaitOne(1);
        }
    }

    [Fact]
    public void Without_a_world_the_player_is_told_and_the_game_starts_anew()
    {
        BootScene.Load(host);
        Until(() => scene.Has("Warning"));
        scene.Run(1);
        scene.SavePicture("start-failed");
        var first = GameLifetimeScope.FindFast()!;

        scene.Click("Warning/Content/Panel/Confirm");
        Until(() => GameLifetimeScope.FindFast() is { } next && next != first);
        Assert.True(first.IsDestroyed);
        Until(() => scene.Has("Warning"));
        scene.Run(1);
        Assert.Single(host.Scenes.All, x => x.Name.StartsWith(nameof(LoadingScreenView)));
        Assert.Equal(2, log.Count(x => x.Contains("Game server:")));
        Assert.DoesNotContain(log, x => x.Contains("The restart,"));
    }

    [Fact]
    public void The_title_is_seen_before_the_services_are_there_and_stays_as_it_is()
    {
        BootScene.ShowTitle(host);
        var before = Picture();
        BootScene.Load(host);
        Assert.Equal(before, Picture());
        Assert.True(scene.Has("Title/Name"));

        byte[] Picture()
        {
            host.Step();
            scene.SavePicture("title");
            return File.ReadAllBytes(Path.Combine(GalleryScene.Pictures, "title.png"));
        }
    }
}
