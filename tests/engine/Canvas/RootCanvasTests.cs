/*
 * Checks that a canvas takes its size and centre from the game screen, even below a parent
 * rectangle of another size.
 */
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Canvases;

public sealed class RootCanvasTests
{
    [Fact]
    public void A_screen_lies_on_the_screen_whatever_it_hangs_below()
    {
        using var host = new Host();
        var owner = new SceneObject("Owner");
        // A canvas laid out against its parent would come out 100 by 100 here.
        owner.AddComponent<RectTransform>().SizeDelta = new(100);
        var screen = new SceneObject("Screen", owner.Transform);
        screen.AddComponent<RectTransform>();
        screen.AddComponent<Engine.Canvas>();
        host.Step();
        var size = host.Part<GameScreen>().Size;
        Assert.Equal(new Vector3(size / 2, 0), screen.Transform.Position);
        Assert.Equal(size, screen.Rect.Size);
    }
}
