using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A story that opens the app for short films.</summary>
public sealed class ShortFilmTests : IDisposable
{
    private readonly GalleryScene scene = GalleryScene.Open("Chapter");
    private readonly List<string> complaints = [];

    public void Dispose() => scene.Dispose();

    [Fact]
    public void Lines_become_comments_while_the_counters_run_and_the_log_is_closed()
    {
        scene.Host.Part<GameLog>().Logger.Output = x => { if (x.Type != LogType.Log) complaints.Add(x.Text); };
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

        // After going back, the app is as it was at that line, or not opened yet.
        ReadUntil(() => App.Root.Alpha <= 0);
        scene.Run(0.1);
        Assert.False(scene.Find<TimelineDirector>("LampTok").Enabled);
        var presenter = scene.Find<DialogueScriptPlaybackLineView>("Lines").Presenter!;
        Assert.True(presenter.StartReplayAtLine("line:sd03"));
        scene.Run(0.5);
        Assert.Equal((1, 411, "@MaxRows"), (App.Root.Alpha, App.Likes, scene.Text("Description/Name")));
        Assert.True(presenter.StartReplayAtLine("line:sd02"));
        scene.Run(0.5);
        Assert.False(scene.Has("LampTok"));
        ReadUntil(() => scene.Has("LampTok") && App.Root.Alpha >= 1);
        ReadUntil(() => !scene.Has("StoryEvent"));
        Assert.Empty(complaints);
    }

    private LampTokFragment App => scene.Find<LampTokFragment>("LampTok");

    /// <summary>Taps until the condition holds. Files are read on other threads, independently of the game's clock.</summary>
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
