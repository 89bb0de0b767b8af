using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Comics;

public sealed class ComicTests
{
    [Fact]
    public void Pictures()
    {
        using var played = new PlayedScreen("Comic");
        var view = played.Top<GenericTimelineSequenceView>();
        played.Until(() => view.ControlSequenceDirector is not null);
        foreach (var at in new[] { 13.5, 28, 42.5, 52.5, 71 })
        {
            view.RootDirector!.Time = at;
            played.Scene.Run(0.3);
            played.SavePicture($"comic/{at}");
        }
        foreach (var locale in new[] { "ja", "ko", "zh-CN" })
        {
            var l = played.Get<Brindle.IEngineLocalization>();
            l.SetSelectedLocale(l.GetLocale(locale)!);
            foreach (var at in new[] { 13.5, 28, 42.5, 71 })
            {
                view.RootDirector!.Time = at;
                played.Scene.Run(0.3);
                played.SavePicture($"comic/{locale}{at}");
            }
        }
        view.RootDirector!.Time = 52.9;
        played.Scene.Run(1);
        played.SavePicture("comic/choice");
        Assert.Empty(played.Complaints);
    }
}
