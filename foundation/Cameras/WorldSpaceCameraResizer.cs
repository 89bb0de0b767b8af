using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Widens a camera's view by the difference between a rectangle's aspect ratio and the one that the view was made for.</summary>
public sealed class WorldSpaceCameraResizer : Component
{
    [Authored] private RectTransform rt = null!;
    [Authored] private Camera cam = null!;
    [Authored] private Vector2 targetRatio;
    private float startingCamSize;
    private Vector2 last;

    protected override void OnCreated() => startingCamSize = cam.OrthographicSize;

    protected override void OnUpdate()
    {
        var size = rt.Rect.Size;
        if (size == last || size.Y == 0 || targetRatio.Y == 0)
            return;
        cam.OrthographicSize = startingCamSize * (size.X / size.Y - targetRatio.X / targetRatio.Y + 1);
        last = size;
    }
}
