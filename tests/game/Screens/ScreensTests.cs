using Nightlore.Engine;
using Nightlore.Tests.Content;
using Xunit;

namespace Nightlore.Tests.Screens;

public sealed class ScreensTests
{
    /// <summary>Opens every route in one game, one after another. The pictures are saved in artifacts/pictures/screens.</summary>
    [Fact]
    public void Every_screen_opens_without_a_complaint()
    {
        using var played = new PlayedScreen("Settings");
        var faults = new List<string>();
        foreach (var (name, page) in PagesOf(played))
        {
            played.Complaints.Clear();
            var opening = page.OpenAsync(played.Game.Services);
            played.Until(() => opening.IsCompleted);
            played.Scene.Run(1);
            played.SavePicture($"screens/{name}");
            faults.AddRange(played.Complaints.Select(x => $"{name}: {x}"));
            faults.AddRange(TooSmall(played).Select(x => $"{name}: '{x.Text}' may be as small as {SmallestSizeOf(x)}, which nobody reads on a phone"));
            if (opening.Result is null)
                faults.Add($"{name}: it did not open");
            played.Leave();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>The size of a caption. A longer language may shrink a label only as far.</summary>
    private const float LeastSize = 28;

    private static IEnumerable<Label> TooSmall(PlayedScreen played) => played.Game.Host.Scenes.All.SelectMany(static x => x.Roots)
        .SelectMany(static x => x.GetComponentsInChildren<Label>())
        .Where(static x => x.SceneObject.ActiveInHierarchy && x.Text.Length > 0 && SmallestSizeOf(x) < LeastSize);

    /// <summary>Some columns become smaller where the window is low.</summary>
    private static float SmallestSizeOf(Label label)
    {
        var size = label.MinSize > 0 ? Math.Min(label.MinSize, label.FontSize) : label.FontSize;
        for (var at = label.Transform; at is not null; at = at.Parent)
            size *= at.SceneObject.GetComponent<ShrinkToRoom>() is null ? 1 : at.LocalScale.X;
        return MathF.Round(size);
    }

    /// <summary>Presses, pulls, scrolls and types anywhere, on every screen of the running game, in the lowest window that it has room in.</summary>
    [Fact]
    public void Screens_bear_whatever_a_player_does()
    {
        using var played = new PlayedScreen("Settings");
        played.Game.Host.Part<GameScreen>().FitTo(GameScreen.Width, GameScreen.MinHeight);
        var faults = new SortedSet<string>();
        foreach (var (name, page) in PagesOf(played))
        {
            played.Complaints.Clear();
            var opening = page.OpenAsync(played.Game.Services);
            played.Until(() => opening.IsCompleted);
            played.Scene.Run(0.5);
            faults.UnionWith(TooSmall(played).Select(x => $"{name}: '{x.Text}' shrinks to {SmallestSizeOf(x)} in a low window"));
            var random = new Random(1);
            for (var i = 0; i < 60; i++)
                GalleryTests.Act(played.Scene, random);
            faults.UnionWith(played.Complaints.Select(x => $"{name}: {x}"));
            played.Leave();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    internal static (string Name, ScreenPage Page)[] PagesOf(PlayedScreen played)
    {
        var pages = played.Game.Host.Part<GalleryPages>();
        return [.. pages.Names.Where(x => pages.GroupOf(x) == "Screens").Select(x => (x, pages.Create(x) as ScreenPage))
            .Where(static x => x.Item2 is not null)!];
    }
}
