using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class LoadingScreenTests
{
    [Fact]
    public void The_loading_screen_draws_without_any_service()
    {
        TypeRegistry.Add(typeof(LoadingScreenPage).Assembly);
        using var scene = GalleryScene.Open("Loading screen");
        scene.Run(2.4);
        Assert.InRange(scene.Object("Progress").Rect.AnchorMax.X, 0.55f, 0.65f);
        scene.SavePicture("loading");
    }
}
