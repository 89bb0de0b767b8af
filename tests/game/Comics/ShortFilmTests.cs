using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Comics;

/// <summary>A story that opens the app for short films.</summary>
public sealed class ShortFilmTests : IDisposable
{
    private readonly GalleryScene scene = GalleryScene.Open("Chapter");
    private readonly List<string> complaints = [];

    public void Dispose() => scene.Dispose();

    [Fact]
    public void Lines_become_comments_while_the_counters_run_and_the_log_is_closed()
    {
        scene.Host.Part<GameLog>().Logger.Output = x => { if (x.Type != Brindle.LogType.Log) complaints.Add(x.Text); };
        scene.Run(1);
        scene.Click("SlowDuck");
        ReadUntil(() => scene.Has("LampTok") && App.Root.Alpha >= 1);
        Assert.Equal(("411", "12", "@MaxRows"), (scene.Text("Likes/Count"), scene.Text("Commenters/Count"), scene.Text("Description/Name")));

        ReadUntil(() => App.Comments.Count >= 2);
        var (log, likes) = (scene.Find<DialogueScriptPlaybackLogView>("Log"), App.Likes);
        log.DoToggleLog();
        Assert.False(log.IsLogActive);
        scene.Run(1);
        Assert.Equal(likes + 2, App.Likes);
        Assert.Contains("duck", App.Comments[^1].GetComponentInChildren<Label>()!.Text);
        Assert.True(App.Comments[1].Inset > App.Comments[0].Inset);

        ReadUntil(() => log.LogBlocked == 0);
        log.DoToggleLog();
        Assert.True(log.IsLogActive);
        log.DoLogClose();
        ReadUntil(() => !scene.Has("StoryEvent"));
        Assert.Empty(complaints);
    }

    private LampTokFragment App => scene.Find<LampTokFragment>("LampTok");

    /// <summary>Taps on. Files are read on other threads, whatever the game's clock says.</summary>
    private void ReadUntil(Func<bool> condition)
    {
        using var pause = new ManualResetEvent(false);
        for (var frames = 1; !condition(); frames++)
        {
            Assert.True(frames < 20_000, "the story stands still");
            if (frames % 30 == 0 && scene.Has("Lines"))
                scene.ClickAt(new Vector2(540, 1400));
            scene.Host.Step();
            pause.WaitOne(1);
        }
    }
}
