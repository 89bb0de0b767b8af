using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class ActorsInTheLogTests
{
    [Fact]
    public void Going_back_in_the_log_brings_back_who_stood_there()
    {
        using var page = GalleryScene.Open("Chapter");
        var complaints = new List<string>();
        page.Host.Part<GameLog>().Logger.Output = x => { if (x.Type != Brindle.LogType.Log) complaints.Add(x.Text); };
        page.Run(1);
        page.Host.LogSink = x => { if (x.Level != LogLevel.Log) complaints.Add(x.Message + x.Exception); };
        page.Click("Pro1");
        page.Host.Until(() => page.Has("Lines") && Line(page) is not null);
        page.Find<DialogueScriptPlaybackLineView>("Lines").SetAutoAdvance(false, notifyPresenter: false);
        var then = Gone(page);
        for (var taps = 0; Line(page) != "line:la64"; taps++)
        {
            if (Line(page) == "line:p1c")
                then = Gone(page);
            Assert.True(taps < 400, $"The story stands at {Line(page)}.");
            if (page.Options() is [var option, ..])
                page.Choose(option);
            else
                page.ClickAt(new(540, 1400));
            page.Run(0.3);
        }
        // Other actors are on the stage by now.
        Assert.NotEqual(then, Gone(page));

        page.Run(8);
        page.Click("OpenLog");
        page.Run(0.5);
        var log = page.Find<DialogueScriptPlaybackLogView>("Log");
        page.Click($"{log.Logs.ToList().FindIndex(static x => x.ID == "line:p1c")} LogLine");
        page.Run(0.5);
        Press(page, log.GetComponentsInChildren<Button>().First(static x => x is { Name: "Back", IsRunning: true }));
        page.Run(0.5);

        // A line after a choice is reached by choosing again.
        for (var taps = 0; Line(page) != "line:p1c"; taps++)
        {
            Assert.True(taps < 100, $"The story stands at {Line(page)}.");
            if (page.Options() is [var option, ..])
                page.Choose(option);
            page.Run(0.3);
        }
        page.Run(1);
        page.SavePicture("actors-back", 0.35f);
        Assert.Equal("line:p1c", Line(page));
        Assert.Equal(then, Gone(page));
        Assert.Empty(complaints);
    }

    private static (bool, bool, bool) Gone(GalleryScene page) => (IsGone(page, "Gar"), IsGone(page, "Dre"), IsGone(page, "Nik"));

    private static string? Line(GalleryScene page) => page.Find<DialogueScriptPlaybackLineView>("Lines").CurrentLine?.TextID;

    private static void Press(GalleryScene page, Component shown) =>
        page.ClickAt(ScreenMapping.ToScreen(shown.Transform.TransformPoint(new(shown.SceneObject.Rect.Rect.Center, 0)), null));

    private static bool IsGone(GalleryScene page, string name) => !page.Has(name) || page.Find<DialogueTransform>(name).CurrentPositionInfo.Cleared;
}
