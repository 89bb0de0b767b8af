using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Screens;

/// <summary>The worked example of docs/screens.md.</summary>
public sealed class ExampleTests
{
    private static readonly string root = Path.GetDirectoryName(ContentFolder.Find())!;

    [Fact]
    public void A_row_opens_a_popup_that_takes_it_away()
    {
        using var kit = new PlayedScreen("Noticeboard");
        Assert.Equal("Found: one left glove", kit.Scene.Text("0 Notice/Label"));
        kit.SavePicture("noticeboard");
        kit.Scene.Click("0 Notice");
        Assert.Equal("se_Tap", kit.Get<IAudioManager>().FindAudioUnit(AudioChannelType.SFX)?.Clip?.Name);
        kit.Scene.Run(1);
        Assert.Equal("It answers to Gerald.", kit.Scene.Text("Panel/Text"));
        kit.SavePicture("notice");
        kit.Scene.Click("TakeDown");
        kit.Scene.Run(1);
        kit.Scene.Click("Confirm");
        kit.Scene.Run(1);

        Assert.IsType<NoticeboardView>(kit.Current);
        Assert.Equal("The soup is back", kit.Scene.Text("0 Notice/Label"));
        Assert.Empty(kit.Complaints);
    }

    [Fact]
    public void The_page_that_explains_it_shows_the_files_as_they_are()
    {
        var files = string.Concat(new[] { "game/Gallery/Noticeboard", "content/templates/Gallery/Noticeboard", "content/gallery", "game/Gallery" }
            .SelectMany(x => Directory.EnumerateFiles(Path.Combine(root, x))).Select(File.ReadAllText));
        var blocks = File.ReadAllText(Path.Combine(root, "docs", "screens.md")).Split("```").Where((x, i) => i % 2 == 1 && !x.StartsWith('\n'))
            .Select(x => x[(x.IndexOf('\n') + 1)..].Trim()).ToArray();
        Assert.True(blocks.Length >= 5);
        Assert.All(blocks, x => Assert.Contains(x, files));
    }
}
