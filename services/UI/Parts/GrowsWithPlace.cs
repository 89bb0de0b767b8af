using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps an object at its place in a picture, also in a window so wide that the picture is enlarged (<see cref="WideImage"/>).</summary>
public sealed class GrowsWithPlace : Component
{
    /// <summary>The picture grows from the middle of the screen's upper edge. How far below that this begins is known once all is laid out.</summary>
    protected override void OnLateUpdate()
    {
        var (rect, growth, screen) = (SceneObject.Rect, WideImage.Growth(Host), Host.Part<GameScreen>().Size);
        var around = (RectTransform)rect.Parent!;
        var from = ScreenMapping.ToScreen(around.TransformPoint(new(around.Rect.Center.X, around.Rect.YMax, 0)), null);
        var top = new Vector2(screen.X / 2, screen.Y);
        (rect.Pivot, rect.AnchoredPosition, rect.LocalScale) = (new(0.5f, 1), (from - top) * (growth - 1), new(growth, growth, 1));
    }
}
