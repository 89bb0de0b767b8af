using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Content;

public sealed class GalleryTests
{
    /// <summary>Presses, drags, scrolls and types at random places, on every page of every room.</summary>
    [Fact]
    public void Pages_bear_whatever_a_player_does()
    {
        using var host = new Host();
        var complaints = new List<string>();
        foreach (var page in host.Part<GalleryPages>().Names)
        {
            // These pages need the running game: see ScreensTests.
            if (host.Part<GalleryPages>().Create(page) is ScreenPage)
                continue;
            using var scene = GalleryScene.Open(page);
            scene.Host.LogSink = x =>
            {
                // Some pages use a missing template on purpose.
                if (x.Level >= LogLevel.Error && !x.Message.Contains("Nowhere"))
                    complaints.Add($"{page}: {x.Message} {x.Exception}");
            };
            var random = new Random(1);
            for (var i = 0; i < 80; i++)
                Act(scene, random);
            scene.Host.Part<Display>().Capture(0.1f).Dispose();
        }
        Assert.Empty(complaints);
    }

    [Fact]
    public void The_list_scrolls_to_the_last_of_its_pages()
    {
        using var scene = GalleryScene.Open("Gallery");
        var (pages, list) = (scene.Host.Part<GalleryPages>(), scene.Find<ScrollViewBase>("Pages"));
        scene.Scroll("Pages", -2);
        scene.Run(1);
        Assert.InRange(list.verticalNormalizedPosition, 0.5f, 0.999f);
        scene.Key(Key.Home);
        scene.Run(1);
        scene.Drag("Pages", new(0, 600));
        scene.Run(1);
        Assert.InRange(list.verticalNormalizedPosition, 0.5f, 0.999f);
        scene.Key(Key.End);
        scene.Run(1);
        var last = pages.Names.OrderBy(pages.GroupOf).Last();
        scene.Click(last);
        Assert.Equal(last, pages.Current);
    }

    /// <summary>Does something at random that a player can do with pointer or keyboard.</summary>
    internal static void Act(GalleryScene scene, Random random)
    {
        var size = scene.Host.Part<GameScreen>().Size;
        switch (random.Next(12))
        {
            case < 6:
                scene.ClickAt(Place());
                break;
            case 6 or 7:
                scene.PressAt(Place());
                scene.MoveTo(Place());
                scene.MoveTo(Place());
                scene.Release();
                break;
            case 8:
                scene.Host.Part<InputQueue>().Add(new WheelInput(Place(), new(0, random.Next(-5, 6))));
                break;
            case 9:
                scene.Type("a ü漢<b>");
                break;
            case 10:
                scene.Key((Key)random.Next(1, (int)Key.F1), (KeyModifiers)random.Next(4));
                break;
            default:
                scene.Run(0.5);
                break;
        }

        // Most parts of a page are near its top.
        Vector2 Place() => new(random.NextSingle() * size.X, size.Y * (1 - MathF.Pow(random.NextSingle(), 1.5f)));
    }
}
