/*
 * Plays through the Bindings gallery page by its buttons, and after each stage compares one line
 * that Seen puts together from the labels, bar, toggle and button.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Bindings;

public sealed class BindingsPageTests
{
    [Fact]
    public void Labels_bars_switches_and_buttons_follow_whoever_is_shown()
    {
        using var scene = GalleryScene.Open("Bindings");
        Assert.Equal("Juniper 1 100% awake, may train", Seen());

        scene.Click("Train");
        // Each training adds a level and takes a quarter of the strength: two clicks lead from 1
        // and 100% to 3 and 50%.
        scene.Click("Train");
        Assert.Equal("Juniper 3 50% awake, may train", Seen());
        scene.Click("Awake");
        scene.Click("Train");
        Assert.Equal("Juniper 3 50% asleep, may not", Seen());

        scene.Click("Next");
        Assert.Equal("Wes 1 50% awake, may train", Seen());
        scene.Click("Train");
        scene.Click("Train");
        // The third click does nothing, since two have already used up the 50%.
        scene.Click("Train");
        Assert.Equal("Wes 3 0% awake, may not", Seen());

        scene.Click("Away");
        Assert.Equal("Nobody here – 0% asleep, may not", Seen());
        scene.Click("Next");
        Assert.Equal("Odile 1 75% awake, may train", Seen());

        string Seen() => $"{scene.Text("Name")} {scene.Text("Level")} {scene.Object("Strength").Rect.AnchorMax.X:0%} "
            + $"{(scene.Find<Toggle>("Awake").IsOn ? "awake" : "asleep")}, {(scene.Find<Button>("Train").Interactable ? "may train" : "may not")}";
    }
}
