using Nightlore.Engine;

namespace Nightlore;

/// <summary>For films and stages that are as wide as the screen: in a wide window they end in the night, not at an edge.</summary>
public sealed class SideNight : Graphic
{
    private const float Reach = 220;

    /// <summary>Colour of the ground beside the screen.</summary>
    private static readonly Color night = Color.Parse("0D1E29");

    protected override void Draw(Painter painter) => Paint(painter, Host, SceneObject.Rect.Rect);

    public static void Paint(Painter painter, Host host, Rect area)
    {
        if (host.Part<GameScreen>().Room <= 0)
            return;
        painter.FillRect(area with { Width = Reach }, Gradient.Horizontal(night, night.WithAlpha(0)));
        painter.FillRect(new(area.XMax - Reach, area.Y, Reach, area.Height), Gradient.Horizontal(night.WithAlpha(0), night));
    }
}
