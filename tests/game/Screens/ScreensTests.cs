using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Screens;

public sealed class ScreensTests
{
    /// <summary>Every route, one after another in one game. Their pictures lie in artifacts/pictures/screens.</summary>
    [Fact]
    public void Every_screen_opens_without_a_complaint()
    {
        using var played = new PlayedScreen("Settings");
        var (pages, faults) = (played.Game.Host.Part<GalleryPages>(), new List<string>());
        foreach (var name in pages.Names)
        {
            if (pages.GroupOf(name) != "Screens" || pages.Create(name) is not ScreenPage page)
                continue;
            played.Complaints.Clear();
            var opening = page.OpenAsync(played.Game.Services);
            played.Until(() => opening.IsCompleted);
            played.Scene.Run(1);
            played.SavePicture($"screens/{name}");
            faults.AddRange(played.Complaints.Select(x => $"{name}: {x}"));
            if (opening.Result is null)
                faults.Add($"{name}: it did not open");
            foreach (var pinned in played.Popups.AllPinnedPopups.ToArray())
                played.Popups.CloseThisPopup(pinned.Popup!);
            played.Scene.Run(0.5);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
