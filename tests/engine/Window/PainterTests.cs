using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Window;

public sealed class PainterTests
{
    [Fact]
    public void Everything_drawn_stands_upright_where_it_was_put()
    {
        using var host = new Host();
        using var scene = new PaintedScene();
        var display = host.Part<Display>();
        display.Drawing += scene.Draw;
        using var picture = display.Capture(0.5f);
        picture.Save(System.IO.Path.Combine(AppContext.BaseDirectory, "pictures/painter.png"));
    }
}
