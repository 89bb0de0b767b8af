using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What stands in the picture of a place stays where it stands there, also in a window so wide that the picture is shown larger (<see cref="WideImage"/>).</summary>
public sealed class GrowsWithPlace : Component
{
    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Part<GameScreen>().Resized -= Fit;

    /// <summary>The picture grows from the middle of the screen's upper edge.</summary>
    private void Fit()
    {
        var (rect, growth, screen) = (SceneObject.Rect, WideImage.Growth(Host), Host.Part<GameScreen>().Size);
        (rect.Pivot, rect.LocalScale, rect.AnchoredPosition) = (new(0.5f, 1), Vector3.One, Vector2.Zero);
        var from = ScreenMapping.ToScreen(rect.TransformPoint(new(0, rect.Rect.YMax, 0)), null);
        var top = new Vector2(screen.X / 2, screen.Y);
        rect.AnchoredPosition = (from - top) * (growth - 1);
        rect.LocalScale = new(growth, growth, 1);
    }
}
