using System.Runtime.CompilerServices;
using Autofac;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The gallery's page with the text of a story, played as a player does.</summary>
internal sealed class TextScene : IDisposable
{
    public TextScene(string language = "en")
    {
        Scene = GalleryScene.Open("StoryText");
        Host.Part<StringTables>().SelectedLocale = Host.Part<StringTables>().FindLocale(language)!;
        Host.Part<GameLog>().Logger.Output = _ => { };
        Until(() => Scene.Has("Lines") && LineView.CurrentLine is not null);
        LineView.SetAutoAdvance(false, notifyPresenter: false);
    }

    public GalleryScene Scene { get; }
    public Host Host => Scene.Host;
    public ILifetimeScope Services => Scene.Find<StoryTextPageGame>("StoryText").Services;
    public DialogueScriptPlaybackLineView LineView => Scene.Find<DialogueScriptPlaybackLineView>("Lines");
    public DialogueScriptPlaybackLogView Log => Scene.Find<DialogueScriptPlaybackLogView>("Log");
    public DialogueScriptPresenterBase Presenter => LineView.Presenter!;

    /// <summary>Choices that can be pressed now.</summary>
    public string[] Options => Scene.Options();

    /// <summary>The id of the line that is shown.</summary>
    public string? Line => LineView.CurrentLine?.TextID["line:".Length..];

    /// <summary>Files are read in real time, while game time passes much faster.</summary>
    public void Until(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string? what = null) => Host.Until(condition, what: what);

    /// <summary>Taps until a line is shown in full.</summary>
    public void ReadTo(string line)
    {
        for (var taps = 0; Line != line; taps++)
        {
            Assert.True(taps < 100, $"The story stands at {Line}, with the choices {string.Join(", ", Options)}.");
            Tap();
            Scene.Run(0.3);
        }
        Scene.Run(8);
    }

    public void ReadToChoices() => Scene.ReadToChoices();
    public void Choose(string option) => Scene.Choose(option);
    public void Tap() => Scene.ClickAt(new(540, 1400));

    /// <summary>Opens the log, finds the line and goes back there.</summary>
    public void GoBackTo(string line)
    {
        Scene.Click("OpenLog");
        Scene.Run(0.5);
        Scene.Click($"{Log.Logs.ToList().FindIndex(x => x.ID == "line:" + line)} LogLine");
        Scene.Run(0.5);
        Scene.Click("Back");
        Scene.Run(1.5);
    }

    public void Save(string name) => Scene.SavePicture($"story-text-{name}");

    public void Dispose() => Scene.Dispose();
}
