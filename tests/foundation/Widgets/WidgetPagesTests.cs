using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class WidgetPagesTests
{
    [Fact]
    public void Every_page_opens_draws_and_closes_without_complaint()
    {
        using var scene = WidgetScene.Open("Widgets");
        var pages = scene.Host.Part<GalleryPages>();
        foreach (var name in pages.Names.Where(x => pages.GroupOf(x) == "Widgets"))
        {
            pages.Open(name);
            scene.Run(0.5);
            scene.Keep("page-" + name.ToLowerInvariant().Replace(' ', '-'));
        }
        pages.Close();
        scene.Run(0.5);
    }
}
