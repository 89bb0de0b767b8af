using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Window;

/// <summary>Real windows, on a desktop that nobody sees.</summary>
public sealed class GameWindowTests
{
    [Theory]
    [InlineData(PaintingKind.Best)]
    [InlineData(PaintingKind.Memory)]
    public void A_window_shows_what_the_display_draws(PaintingKind painting)
    {
        using var host = new Host();
        using var scene = new PaintedScene();
        host.Part<Display>().Drawing += scene.Draw;
        using var window = new GameWindow(host, new() { Offscreen = Environment.GetEnvironmentVariable("DISPLAY") is null, Painting = painting, Size = (800, 1000) });
        Console.WriteLine(window.PaintsWith);
        window.RunFrame(1 / 60.0);
        window.RunFrame(1 / 60.0);
        window.SaveScreenshot(System.IO.Path.Combine(AppContext.BaseDirectory, $"pictures/window-{painting}.png"));
    }
}
