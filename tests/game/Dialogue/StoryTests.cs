using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A whole story through the game's own service, as a player sees it.</summary>
public sealed class StoryTests
{
    [Fact]
    public void A_story_plays_from_its_first_line_to_its_end_and_remembers_what_it_saved()
    {
        using var scene = GalleryScene.Open("Story");
        RunUntilLoaded(scene);
        Assert.Equal("Wesley", scene.Text("Speaker"));
        Assert.Equal("You brought a lantern. Most bring a cat.", scene.Text("Line"));

        GoOn(scene);
        // The second choice is only for players who have been here before.
        Assert.True(scene.Find<Button>("Choice1").Interactable);
        Assert.False(scene.Find<Button>("Choice2").Interactable);
        scene.Click("Choice1");
        Assert.Equal("Then hide it from Emil.", scene.Text("Line"));
        GoOn(scene);
        GoOn(scene);
        scene.Run(1);
        Assert.Equal("I heard “cat”.", scene.Text("Line"));
        GoOn(scene);
        Assert.Equal("You heard “hat”. It is a very warm hat.", scene.Text("Line"));
        GoOn(scene);
        Assert.StartsWith("And ", scene.Text("Line"));
        GoOn(scene);

        Assert.Contains("The end", scene.Text("Commands"));
        scene.Click("Again");
        RunUntilLoaded(scene);
        GoOn(scene);
        Assert.Equal("Wait. You were here once before.", scene.Text("Line"));
    }

    /// <summary>Files are read on other threads, independently of the game's clock.</summary>
    private static void RunUntilLoaded(GalleryScene scene)
    {
        scene.Host.Until(() => scene.Host.Part<AssetLibrary>().IsIdle && scene.Text("Line") != "");
        scene.Run(1);
    }

    private static void GoOn(GalleryScene scene)
    {
        scene.Click("Tap");
        scene.Run(0.2);
    }
}
