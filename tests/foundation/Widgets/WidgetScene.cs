using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

/// <summary>Opens gallery pages, fails the test if they log anything, and saves pictures of what the test saw.</summary>
internal static class WidgetScene
{
    public static GalleryScene Open(string page)
    {
        TypeRegistry.Add(typeof(TabsPage).Assembly);
        var scene = GalleryScene.Open(page);
        scene.Host.LogSink = x => Assert.Fail($"{x.Message} {x.Exception}");
        scene.Run(0.2);
        return scene;
    }

    public static void Keep(this GalleryScene scene, string name) => scene.SavePicture("widgets/" + name);

    /// <summary>The alpha of an object, multiplied by that of all groups above it.</summary>
    public static float Alpha(this GalleryScene scene, string name)
    {
        var alpha = 1f;
        for (var at = scene.Object(name).Transform; at is not null; at = at.Parent)
            alpha *= at.SceneObject.GetComponent<CanvasGroup>()?.Alpha ?? 1;
        return alpha;
    }
}
