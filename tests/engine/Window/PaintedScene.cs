using Nightlore.Engine;

namespace Nightlore.Tests.Window;

/// <summary>One of everything the painter can do, laid out on the screen to be looked at and measured.</summary>
internal sealed class PaintedScene : IDisposable
{
    public static readonly Color Night = Color.Parse("10242F");
    public static readonly Color Lamp = Color.Parse("F3AC50");
    public static readonly Color Moon = Color.Parse("EEF4F4");

    private static readonly Gradient Sky = Gradient.Vertical(Night, Color.Parse("0A1720"));
    private static readonly Gradient Panel = Gradient.Vertical(Color.Parse("1A3342"), Color.Parse("142936"));
    private static readonly Gradient Button = Gradient.Vertical(Color.Parse("FFD690"), Color.Parse("F0A548"));
    private static readonly Gradient Glow = Gradient.Radial(new(0.5f, 1), 0.5f, Lamp.WithAlpha(0.5f), Lamp.WithAlpha(0));

    private readonly VectorPath bell = VectorPath.FromSvg("M12 34V22a12 12 0 0 1 24 0v12l4 3H8zM20 41.5c2 2 6 2 8 0M24 10V6", 48);
    private readonly Texture checks = Checks();
    private readonly Sprite framed;
    private readonly Mesh fan = new();

    public PaintedScene()
    {
        framed = new(checks) { Border = new(8, 8, 8, 8) };
        var center = fan.AddVertex(new(0, 0), new(0.5f, 0.5f), Color.White);
        for (var i = 0; i <= 12; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 12);
            var next = fan.AddVertex(new(cos * 110, sin * 110), new(0.5f + cos / 2, 0.5f + sin / 2), i % 2 == 0 ? Lamp : Moon);
            if (i > 0)
                fan.AddTriangle(center, next - 1, next);
        }
    }

    public void Draw(Painter painter)
    {
        painter.FillRect(new(0, 0, 1080, 2340), Sky);

        var panel = new Rect(48, 1300, 984, 560);
        painter.DrawShadow(panel with { Y = panel.Y - 16 }, 32, 48, Color.Parse("040C12").WithAlpha(0.45f));
        painter.FillRounded(panel, 32, Panel);
        painter.Save();
        painter.ClipRounded(panel, 32);
        painter.FillRect(panel, Glow);
        painter.Restore();
        painter.DrawBorder(panel, 32, 2, Color.Parse("4A6C80"));
        painter.FillRounded(new(440, 1852, 200, 8), Corners.Bottom(4), Color.Parse("FFD08A"));

        var button = new Rect(290, 1350, 500, 128);
        painter.DrawShadow(button, 28, 56, Lamp.WithAlpha(0.3f));
        painter.FillRounded(button, 28, Button);
        painter.DrawBorder(button, 28, 2, Color.Parse("FFE7BD"));

        painter.Save();
        painter.Translate(new(100, 1640));
        painter.Scale(new(3, 3));
        painter.StrokePath(bell, 3, Moon);
        painter.Restore();

        painter.DrawTexture(checks, new(300, 1620, 160, 160));
        painter.DrawTexture(checks, new(480, 1620, 160, 160), Lamp, Mirror.Horizontal);
        painter.DrawSliced(framed, new(660, 1620, 320, 160), borderScale: 2);

        painter.Save();
        painter.Translate(new(200, 1100));
        painter.DrawMesh(fan);
        painter.Translate(new(280, 0));
        painter.DrawMesh(fan, checks);
        painter.Translate(new(280, 0));
        painter.Rotate(30);
        painter.FillRounded(new(-80, -80, 160, 160), new Corners(80, 80, 20, 20), Lamp);
        painter.Restore();

        painter.BeginLayer(0.5f);
        painter.FillOval(new(800, 1000, 160, 160), Moon);
        painter.FillOval(new(860, 1000, 160, 160), Moon);
        painter.Restore();

        painter.DrawTiled(framed, new(48, 700, 984, 120), scale: 0.5f);
    }

    public void Dispose()
    {
        bell.Dispose();
        checks.Dispose();
    }

    /// <summary>Left half red, right half blue, the top rows white, with a dark frame.</summary>
    private static Texture Checks()
    {
        var pixels = new byte[64 * 64 * 4];
        for (var i = 0; i < 64 * 64; i++)
        {
            int x = i % 64, y = i / 64;
            var isFrame = x < 4 || y < 4 || x >= 60 || y >= 60;
            var color = isFrame ? 0xFF203040u : y < 16 ? 0xFFFFFFFFu : x < 32 ? 0xFF3030E0u : 0xFFE08030u;
            BitConverter.TryWriteBytes(pixels.AsSpan(i * 4), color);
        }
        return Texture.FromPixels(64, 64, pixels);
    }
}
