using System.Collections.Concurrent;
using Autofac;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What the game can request from the service, and when that is refused.</summary>
public sealed class StoryServiceTests : IDisposable
{
    private readonly GalleryScene scene = GalleryScene.Open("Chapter");
    private readonly ConcurrentQueue<string> log = [];

    public StoryServiceTests()
    {
        scene.Host.Part<GameLog>().Logger.Output = x => log.Enqueue(x.Text);
        scene.Run(1);
    }

    private ILifetimeScope Services =>
        scene.Host.Scenes.All.SelectMany(x => x.Roots).SelectMany(x => x.GetComponentsInChildren<ChapterPageGame>()).First().Services;

    private StoryEventService Stories => Services.Resolve<StoryEventService>();

    [Fact]
    public void A_story_plays_once_and_its_name_must_be_right()
    {
        var first = Wait(Stories.StartStoryAsync("Rehearsal"));
        Assert.Equal("Rehearsal", first!.Headers!.Address);
        Assert.Null(Wait(Stories.StartStoryAsync("Rehearsal")));
        Assert.Contains(log, x => x.Contains("Story event Rehearsal is already running"));
        Assert.Null(Wait(Stories.StartStoryAsync("FirstBel")));
        Assert.Contains(log, x => x.Contains("did you mean 'FirstBell'?"));
        scene.Run(1);
        Assert.Empty(Services.Resolve<InputService>().Blocks);

        first.SceneObject.Destroy();
        scene.Run(0.1);
        Assert.Empty(Stories.Presenters);
        Assert.NotNull(Wait(Stories.StartStoryAsync("Rehearsal")));
    }

    [Fact]
    public void Every_command_is_found_by_its_name()
    {
        Type[] kinds = [typeof(StoryCommandKeyBase), typeof(IStoryCommandAssetProvider)],
            rooms = [typeof(StoryCommandKeyBase), typeof(StoryEventService), typeof(StoryServices)];
        var all = rooms.SelectMany(static x => x.Assembly.GetTypes()).Where(x => !x.IsAbstract && kinds.Any(y => y.IsAssignableFrom(x))).ToArray();
        Assert.NotEmpty(all);
        Assert.DoesNotContain(all, x => !Services.IsRegistered(x));
    }

    [Fact]
    public void The_next_story_is_loaded_ahead_once_and_starts_with_what_is_there()
    {
        Wait(Stories.LoadNextStoryAsync("Rehearsal"));
        Wait(Stories.LoadNextStoryAsync("Rehearsal"));
        Assert.Single(log, x => x.Contains("Preloading Rehearsal story"));

        // A story may be a comic, too.
        Assert.Equal([true, true, false], ((string[])["Rehearsal", "000Aban", "Nowhere"]).Select(x => Wait(Stories.IsValidStoryEventNameAsync(x))));

        var presenter = (DialogueScriptPresenterBase)Wait(Stories.StartStoryAsync("Rehearsal"))!;
        Assert.True(presenter.Resources.TryGetAsset<AudioClip>("Home", out _));
        Assert.NotNull(presenter.CurrentNodeName);
    }

    [Fact]
    public void Who_reads_hears_of_a_file_that_cant_be_read_and_tries_again_or_leaves()
    {
        var folder = Directory.CreateTempSubdirectory("stories").FullName;
        var picture = Path.Combine(folder, "Torn.png");
        File.WriteAllText(Path.Combine(folder, "Torn.story"), "== Start\n> BACKGROUND @Torn\nIt is whole. @torn1\n");
        File.WriteAllText(picture, "half a pict");
        scene.Host.Part<AssetLibrary>().AddFolder(folder);

        var left = Stories.StartStoryAsync("Torn");
        Answer("Buttons/Cancel");
        Wait(left);
        Until(() => !scene.Has("StoryEvent") && Stories.Presenters.Count == 0);

        var read = Stories.StartStoryAsync("Torn");
        Answer("Buttons/Confirm");
        Until(() => scene.Has("Buttons/Confirm"));
        File.WriteAllBytes(picture,
            Convert.FromBase64String("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=="));
        Answer("Buttons/Confirm");
        var presenter = (DialogueScriptPresenterBase)Wait(read)!;
        Until(() => presenter.CurrentLine?.TextID == "line:torn1");
        Assert.Empty(Services.Resolve<InputService>().Blocks);
        Directory.Delete(folder, recursive: true);

        void Answer(string button)
        {
            Until(() => scene.Has(button));
            scene.Run(0.6);
            scene.SavePicture("story-torn");
            scene.Click(button);
            scene.Run(0.6);
        }
    }

    public void Dispose() => scene.Dispose();

    private void Until(Func<bool> condition) => Wait(Engine.Wait.Until(condition));

    private T Wait<T>(Task<T> task)
    {
        Wait((Task)task);
        return task.Result;
    }

    private void Wait(Task task)
    {
        using var pause = new ManualResetEvent(false);
        for (var frames = 0; !task.IsCompleted; frames++)
        {
            Assert.True(frames < 20_000, string.Join('\n', log));
            scene.Host.Step();
            pause.WaitOne(1);
        }
        task.GetAwaiter().GetResult();
    }
}
