using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Moves a camera over a flat map that is larger than the screen: by dragging with one finger, pinching with two, the wheel and keys.
/// The screen that shows the map calls <see cref="HandleTouchInput"/> in every frame in which the map may be moved.
/// </summary>
public sealed partial class CampusCameraController : Component, IScroll, IDrag
{
    private const float DragThreshold = 0.33f;
    private const float PinchRate = 0.001f;

    /// <summary>Has the size of the map. The map's centre is the world's origin.</summary>
    [Authored] private WorldRenderer cameraBounds = null!;
    [Authored] private Vector2 cameraBoundsEdges;
    [Authored] private Camera mapCamera = null!;
    [Authored] private float cameraZoomMax = 2.5f;
    [Authored] private float zoomScaleRate = 0.05f;
    [Authored] private float mouseWheelZoom = 2;
    [Authored] private float initialOrthographicSize = 23.4f;

    private readonly List<Touch> touches = [];
    private Vector2 minPan;
    private Vector2 maxPan;
    private bool isTrackingMotion;
    private bool isPinching;
    private Vector2 startPosition;
    private Vector2 lastPosition;
    private Vector2 dragVelocity;
    private Tween? move;
    private TaskCompletionSource? moving;
    private long listensIn;

    public Camera MapCamera => mapCamera;

    /// <summary>True while a finger drags the map.</summary>
    public bool IsDragging { get; private set; }

    /// <summary>
    /// True when the map was dragged, so that the release isn't taken for a tap. Stays true until the end of the frame in which all fingers are up.
    /// </summary>
    public bool WasDragging { get; set; }

    public float MouseWheelZoom { get => mouseWheelZoom; set => mouseWheelZoom = value; }
    public float CameraOrthographicSizeInitial => initialOrthographicSize;
    public float CameraCurrentZoom => CalculateCameraOrthToZoom(mapCamera.OrthographicSize);
    public float CameraZoomMax => cameraZoomMax;

    /// <summary>The lowest zoom, at which the whole screen is still within the map. A wide window shows more on both sides of the screen.</summary>
    public float CameraZoomMin
    {
        get
        {
            var size = CameraBoundsSize;
            return MathF.Max(mapCamera.Aspect / mapCamera.Viewport.Width * 2 * initialOrthographicSize / size.X, 2 * initialOrthographicSize / size.Y);
        }
    }

    public Vector2 CameraBoundsSize
    {
        get
        {
            var scale = cameraBounds.Transform.LossyScale;
            return cameraBounds.LocalBounds.Size * new Vector2(MathF.Abs(scale.X), MathF.Abs(scale.Y)) + cameraBoundsEdges;
        }
    }

    /// <summary>The part of the map that the camera sees.</summary>
    public Rect CameraViewBounds
    {
        get
        {
            var half = new Vector2(mapCamera.OrthographicSize * mapCamera.Aspect, mapCamera.OrthographicSize);
            return Rect.FromMinMax(Position - half, Position + half);
        }
    }

    /// <summary>The lowest and the highest position that the camera may have.</summary>
    public (Vector2 Min, Vector2 Max) Pan4v => (minPan, maxPan);

    private Vector2 Position => new(mapCamera.Transform.Position.X, mapCamera.Transform.Position.Y);

    public float CalculateCameraZoomToOrtho(float zoom) => initialOrthographicSize / MathF.Max(zoom, 0.001f);

    public float CalculateCameraOrthToZoom(float orthographicSize) => initialOrthographicSize / orthographicSize;

    public void SetCameraZoom(float zoom)
    {
        var min = CameraZoomMin;
        mapCamera.OrthographicSize = CalculateCameraZoomToOrtho(zoom < min ? min : MathF.Min(zoom, MathF.Max(cameraZoomMax, min)));
        UpdatePanLimits();
        SetCameraPosition(mapCamera.Transform.Position);
    }

    /// <returns>True when the position was outside the limits, so that the camera is now at the edge.</returns>
    public bool SetCameraPosition(Vector3 position)
    {
        var inside = GetCameraPosition(new(position.X, position.Y));
        mapCamera.Transform.Position = new(inside, position.Z);
        return inside.X != position.X || inside.Y != position.Y;
    }

    /// <summary>Returns the nearest position that the camera may have.</summary>
    public Vector2 GetCameraPosition(Vector2 position) => Vector2.Max(Vector2.Min(position, maxPan), minPan);

    public void LookAt(float x, float y) => LookAt(new(x, y));

    public void LookAt(Vector2 position)
    {
        UpdatePanLimits();
        if (SetCameraPosition(new(position, mapCamera.Transform.Position.Z)))
            dragVelocity = Vector2.Zero;
    }

    public Task MoveToAsync(float x, float y, float seconds, string easing = "InOutSine") => MoveToAsync(new(x, y), seconds, easing);

    /// <summary>Moves the camera. The task ends when the camera has arrived, or when another call moves it elsewhere.</summary>
    public Task MoveToAsync(Vector2 position, float seconds, string easing = "InOutSine")
    {
        StopMoveTo();
        LookAt(Position);
        var (from, to) = (Position, GetCameraPosition(position));
        var waiter = moving = new();
        move = Tween.Value(SceneObject, 0, 1, seconds, x => LookAt(Vector2.Lerp(from, to, x))).Ease(easing);
        move.Ended += () => waiter.TrySetResult();
        return waiter.Task;
    }

    public void StopMoveTo()
    {
        move?.Cancel();
        moving?.TrySetResult();
        (move, moving) = (null, null);
    }

    /// <summary>
    /// Moves the camera against the drag of a pointer. Y counts twice, because <see cref="ToDragPosition"/> measures it at half the scale of X.
    /// </summary>
    public void HandleDragOffset(Vector3 offset)
    {
        UpdatePanLimits();
        if (SetCameraPosition(mapCamera.Transform.Position - new Vector3(offset.X, 2 * offset.Y, offset.Z)))
            dragVelocity = Vector2.Zero;
    }

    public void HandleTouchInput()
    {
        listensIn = Host.Time.Frame;
        touches.Clear();
        foreach (var touch in Host.Part<EventSystem>().Touches)
        {
            if (touch.IsOnWorld)
                touches.Add(touch);
        }

        if (touches.Count == 2)
        {
            isPinching = true;
            HandleCameraZoomPinchGesture(touches[0], touches[1]);
            return;
        }
        if (touches.Count > 0)
            Follow(touches[0]);
        else if (isTrackingMotion || isPinching)
        {
            (isTrackingMotion, isPinching, IsDragging) = (false, false, false);
            CancelWasDraggingAfterDelay();
        }
        Swing();
    }

    public void HandleCameraZoomPinchGesture(Touch first, Touch second)
    {
        var now = Vector2.Distance(first.Position, second.Position);
        var before = Vector2.Distance(first.Position - first.Delta, second.Position - second.Delta);
        SetCameraZoom(CameraCurrentZoom + (now - before) * PinchRate);
    }

    /// <summary>Zooms so that the point under the pointer stays there.</summary>
    public void HandleScrollInput(float notches, Vector2 screen)
    {
        StopMoveTo();
        var before = mapCamera.ScreenToWorldPoint(screen, 0);
        SetCameraZoom(CameraCurrentZoom * MathF.Exp(notches * zoomScaleRate * 2));
        var after = mapCamera.ScreenToWorldPoint(screen, 0);
        LookAt(Position + new Vector2(before.X - after.X, before.Y - after.Y));
    }

    /// <summary>Ends the drag only after this frame, so that callers that ask in this frame still learn that the press was no tap.</summary>
    public void CancelWasDraggingAfterDelay() => EndDragAsync().Forget();

    void IScroll.OnScroll(PointerEvent e)
    {
        if (IsListening)
            HandleScrollInput(e.ScrollDelta.Y, e.Position);
    }

    /// <summary>
    /// Empty, as <see cref="HandleTouchInput"/> follows the fingers. Needed so that a press that becomes a drag of the map is no tap on an object there.
    /// </summary>
    void IDrag.OnDrag(PointerEvent e) { }

    protected override void OnCreated() => SetCameraZoom(mouseWheelZoom);

    protected override void OnEnabled()
    {
        Host.Part<EventSystem>().KeyPressed += HandleKey;
        Host.Part<EventSystem>().Focus.Entrances.Add(FindEntrance);
    }

    protected override void OnDisabled()
    {
        Host.Part<EventSystem>().KeyPressed -= HandleKey;
        Host.Part<EventSystem>().Focus.Entrances.Remove(FindEntrance);
        StopMoveTo();
    }

    /// <summary>True while the screen calls <see cref="HandleTouchInput"/>, which it does while the map is on top and nothing blocks it.</summary>
    private bool IsListening => listensIn >= Host.Time.Frame - 1 && listensIn > 0;

    private void Follow(Touch touch)
    {
        if (isPinching)
            return;
        var position = ToDragPosition(touch.Position);
        if (touch.IsNew)
        {
            isTrackingMotion = true;
            startPosition = lastPosition = ToDragPosition(touch.Position - touch.Delta);
            dragVelocity = Vector2.Zero;
            StopMoveTo();
        }
        if (!isTrackingMotion || touch.Delta == Vector2.Zero || !IsDragging && Vector2.Distance(position, startPosition) < DragThreshold)
            return;
        WasDragging = IsDragging;
        IsDragging = true;
        var before = Position;
        var pull = position - lastPosition;
        lastPosition = position;
        HandleDragOffset(new(pull, 0));
        // The frame of the release holds only a part of the last movement, which would slow the map down.
        if (!touch.HasEnded || dragVelocity == Vector2.Zero)
            dragVelocity = Host.Time.Delta > 0 ? (Position - before) / Host.Time.Delta : Vector2.Zero;
    }

    private void Swing()
    {
        if (isTrackingMotion || dragVelocity == Vector2.Zero)
            return;
        dragVelocity *= MathF.Pow(2, -10 * Host.Time.Delta);
        if (dragVelocity.LengthSquared() < 1e-6f)
            dragVelocity = Vector2.Zero;
        else
            HandleDragOffset(new(-dragVelocity * Host.Time.Delta, 0));
    }

    private async Task EndDragAsync()
    {
        await Wait.EndOfFrame(DestroyToken);
        WasDragging = false;
    }

    /// <summary>Converts a screen position for dragging: X to units of the world, whatever the window's shape, and Y to half that scale.</summary>
    private Vector2 ToDragPosition(Vector2 screen) =>
        (screen - mapCamera.Viewport.Min * mapCamera.TargetSize) * new Vector2(2, 1) / mapCamera.PixelSize.Y * mapCamera.OrthographicSize;

    private void UpdatePanLimits()
    {
        var half = new Vector2(mapCamera.OrthographicSize * mapCamera.PixelSize.X / mapCamera.PixelSize.Y, mapCamera.OrthographicSize);
        // If the map is narrower than the view, the camera stays in its middle.
        maxPan = Vector2.Max(CameraBoundsSize / 2 - half, Vector2.Zero);
        minPan = -maxPan;
    }
}
