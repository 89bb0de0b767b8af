/*
 * Plays a session in the developer console through the keyboard: completing a command, running it,
 * failing in two ways, recalling earlier input and toggling the window. Keys go through
 * GalleryScene, and results are read from the window's lines and its text field.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.DeveloperConsole;

public sealed class ConsoleWindowTests
{
    [Fact]
    public void Commands_are_completed_carried_out_and_recalled()
    {
        using var scene = GalleryScene.Open("Console");
        var window = scene.Host.Scenes.All.SelectMany(x => x.Roots).Select(x => x.GetComponentInChildren<ConsoleWindow>()).First(x => x is not null)!;
        var input = window.GetComponentInChildren<TextField>()!;

        scene.Type("la");
        scene.Key(Key.Tab);
        // The first Tab completes as far as the dot; the second, after "li", completes the command
        // itself.
        Assert.Equal("lamps.", input.Text);
        scene.Type("li");
        scene.Key(Key.Tab);
        scene.Key(Key.Enter);
        scene.Host.Step();
        Assert.EndsWith("412 lamps are lit.", window.Lines[^1].Text);
        Assert.Equal("", input.Text);

        scene.Type("kettle.boil");
        scene.Key(Key.Enter);
        scene.Type("lamps.lihgt");
        scene.Key(Key.Enter);
        scene.Host.Step();
        Assert.Contains(window.Lines, x => x.Type == LogType.Exception && x.Text.Contains("The kettle is empty."));
        Assert.Contains("did you mean 'lamps.light'", window.Lines[^1].Text);

        scene.Key(Key.Up);
        scene.Key(Key.Up);
        // The newest entry is the misspelt command, so the second Up reaches the one before it.
        // Commands that failed are remembered too.
        Assert.Equal("kettle.boil", input.Text);

        scene.Key(Key.F12);
        Assert.False(window.IsOpen);
        scene.Key(Key.F12);
        Assert.True(window.IsOpen);
    }
}
