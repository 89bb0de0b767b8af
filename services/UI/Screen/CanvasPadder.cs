using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leaves the edges of a very wide or very tall window free, for a root canvas and for the cameras of the world behind it.</summary>
public sealed class CanvasPadder : Component
{
    [Authored] private RectTransform rootCanvasTransform = null!;
    [Authored] private List<Camera> cameras = [];

    private readonly Dictionary<Camera, Rect> cameraInitialRects = [];
    private bool isResizing;

    /// <summary>For screens that have just set up cameras of their own.</summary>
    public void ForceResize() => ResizeView();

    protected override void OnEnabled() => ResizeNextFrame().Forget();

    protected override void OnRectChanged()
    {
        if (!isResizing)
            ResizeView();
    }

    private async Task ResizeNextFrame()
    {
        await Wait.NextFrame(DestroyToken);
        ResizeView();
    }

    private void ResizeView()
    {
        if (GetComponent<Canvas>() is not { } canvas)
            return;
        isResizing = true;
        rootCanvasTransform.OffsetMin = rootCanvasTransform.OffsetMax = Vector2.Zero;
        Host.Part<CanvasScheduler>().RebuildNow(rootCanvasTransform);
        var size = rootCanvasTransform.Size;
        var padding = BrindleRectTransformUtility.GetCanvasPadding(canvas.DisplaySize, size);
        rootCanvasTransform.OffsetMin = new(padding.X, 0);
        rootCanvasTransform.OffsetMax = new(-padding.X, -padding.Y);
        if (GetComponent<CanvasScaler>() is { } scaler)
            scaler.MatchWidthOrHeight = 0;
        // At each side of a screen that is too wide, at the top of one that is too tall.
        ResizeCameras(1 - 2 * padding.X / size.X, 1 - padding.Y / size.Y);
        isResizing = false;
    }

    private void ResizeCameras(float width, float height)
    {
        foreach (var camera in cameras)
        {
            if (camera == null)
                continue;
            if (width >= 1 && height >= 1)
            {
                // Nothing to pad. A screen may have given the camera a part of the view itself.
                if (cameraInitialRects.Remove(camera, out var own))
                    camera.Viewport = own;
                continue;
            }
            cameraInitialRects.TryAdd(camera, camera.Viewport);
            var whole = cameraInitialRects[camera];
            camera.Viewport = new(width < 1 ? (1 - whole.Width * width) / 2 : whole.X, whole.Y, whole.Width * width, whole.Height * height);
        }
    }
}
