using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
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

/// <summary>The same app inside a comic, driven by its timeline.</summary>
public sealed class ShortFilmTimelineTests
{
    private const string Comic = """
        <object name="Comic" fill="parent"><ControlSequenceDirector Title="Comics/Title"/> <AudioSequenceDirector/>
          <TimelineDirector><timeline duration="20">
            <markers><SignalMarker at="0.5" signal="LampTokHeartsShow"/> <SignalMarker at="4" signal="LampTokDialogue" name="Comics/TrunkFirst"/> <SignalMarker at="19" signal="WaitForInput"/></markers>
            <tracks>
              <LampTokTrack InitialLikes="100"><clips><clip start="1" end="10" m_UserNameLocalizeKey="UI/LampTokMax" m_Likes="400" m_Followers="9"/></clips></LampTokTrack>
              <LampTokCommentsTrack><clips><clip start="2" end="9" m_Comments="Comics/Socks, Comics/Novel"/></clips></LampTokCommentsTrack>
            </tracks>
          </timeline></TimelineDirector>
        </object>
        """;

    [Fact]
    public void Its_clip_opens_it_counts_comments_and_closes_it()
    {
        using var played = new PlayedScreen("Comic");
        var templates = played.Scene.Host.Part<TemplateLibrary>();
        templates.Add("ShortFilmComic", templates.Parse(Comic));
        var opening = played.Popups.ShowPopupOnTopAsync<GenericTimelineSequenceView>("ShortFilmComic");
        played.Until(() => opening is { IsCompleted: true, Result.ControlSequenceDirector: not null });
        var director = opening.Result!.RootDirector!;

        played.Until(() => played.Scene.Has("LampTok"));
        played.Scene.Run(5 - director.Time);
        var app = played.Scene.Find<LampTokFragment>("LampTok");
        Assert.Equal(200, app.Likes, 2f);
        Assert.Equal((9, "@MaxRows"), (app.Followers, played.Scene.Text("LampTok/Description/Name")));
        Assert.Equal(["The book, half read", "The warm socks"], app.Comments.Select(x => x.GetComponentInChildren<Label>()!.Text));
        Assert.Equal("Trunk first.", app.Chat.LineText!.Text);

        played.Scene.Run(6);
        Assert.False(played.Scene.Has("LampTok"));
        Assert.Empty(played.Complaints);
    }
}
