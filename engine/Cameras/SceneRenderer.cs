using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Draws a frame: first the cameras that draw into textures, each before the cameras that show its texture, then the others by depth, then overlay canvases.
/// </summary>
public sealed class SceneRenderer
{
    private readonly Host host;
    private readonly CanvasTree tree;
    private readonly DrawOrder order;
    private readonly List<Camera> cameras = [];
    private readonly List<Camera> drawn = [];
    private readonly List<Camera> filling = [];
    private readonly DisplayList once = new();
    private readonly FocusRing focus;
    private readonly Action<Painter> drawFocus;

    public SceneRenderer(Host host)
    {
        focus = new(host);
        drawFocus = focus.Draw;
        this.host = host;
        tree = host.Part<CanvasTree>();
        order = new(tree);
    }

    public IReadOnlyList<Camera> Cameras => cameras;

    /// <summary>The first enabled base camera that draws to the screen.</summary>
    public Camera? Main => cameras.Find(x => x.TargetTexture is null && x.Kind == CameraKind.Base);

    internal void Add(Camera camera) => cameras.Add(camera);

    internal void Remove(Camera camera) => cameras.Remove(camera);

    /// <summary>Reads all pictures below an object that aren't in memory, in parallel. Completes when they can be drawn without waiting.</summary>
    public static Task LoadPixelsAsync(SceneObject view)
    {
        var waking = new List<Task>();
        foreach (var drawable in view.GetComponentsInChildren<Drawable>())
        {
            if (drawable.ShownTexture is not { } picture)
                continue;
            picture.LoadPixels();
            if (!picture.Decoding.IsCompleted)
                waking.Add(picture.Decoding);
        }
        return Task.WhenAll(waking);
    }

    /// <summary>Draws a whole frame. The painter must use the coordinates of the engine's screen, with y upwards.</summary>
    public void DrawFrame(Painter painter)
    {
        once.Start();
        List(once);
        once.Draw(painter, []);
        once.Clear();
    }

    /// <summary>Fills the cameras' textures and lists what the screen shows.</summary>
    internal void List(DisplayList displayList)
    {
        FindCameras();
        while (filling.Count > 0)
            Fill(filling[0]);
        foreach (var camera in drawn)
            ListWithStack(camera, displayList);

        order.FindOverlays();
        displayList.AddView(null, Matrix4x4.Identity, host.Part<GameScreen>().Area);
        ListVisible(displayList);
        displayList.Add(drawFocus);
        if (focus.FindTops() is { Count: > 0 } tops)
            ListVisible(displayList, tops);
    }

    private void FindCameras()
    {
        drawn.Clear();
        filling.Clear();
        foreach (var camera in cameras)
        {
            if (camera.Kind != CameraKind.Overlay)
                (camera.TargetTexture is null ? drawn : filling).Add(camera);
        }
        DrawOrder.SortByDepth(drawn);
        DrawOrder.SortByDepth(filling);
    }

    private void Fill(Camera camera)
    {
        filling.Remove(camera);
        while (FindShown(camera) is { } other)
            Fill(other);
        RenderNow(camera);
    }

    /// <summary>Returns a camera whose texture this one shows and which hasn't drawn into it yet.</summary>
    private Camera? FindShown(Camera camera)
    {
        if (filling.Count == 0)
            return null;
        order.FindVisible(camera);
        foreach (var batch in order.Visible)
        {
            foreach (var (drawable, _) in batch.Items)
            {
                if (drawable.ShownTexture is not RenderTexture shown)
                    continue;
                foreach (var other in filling)
                {
                    if (ReferenceEquals(other.TargetTexture, shown))
                        return other;
                }
            }
        }
        return null;
    }

    internal void RenderNow(Camera camera)
    {
        if (camera.TargetTexture is not { } texture)
        {
            Log.Error($"{camera} can only render at once into a texture.");
            return;
        }
        texture.DisplayList.Start();
        ListWithStack(camera, texture.DisplayList);
        texture.PaintDisplayList();
    }

    private void ListWithStack(Camera camera, DisplayList displayList)
    {
        List(camera, displayList);
        foreach (var overlay in camera.Stack)
        {
            if (overlay != null && overlay.IsRunning)
                List(overlay, displayList);
        }
    }

    private void List(Camera camera, DisplayList displayList)
    {
        var area = new Rect(camera.Viewport.X * camera.TargetSize.X, camera.Viewport.Y * camera.TargetSize.Y, camera.PixelSize.X, camera.PixelSize.Y);
        displayList.AddView(camera, camera.WorldToTarget, area);
        if (camera.Clear == ClearKind.Colour && camera.Kind == CameraKind.Base)
            displayList.AddBackground(camera.BackgroundColor);
        order.FindVisible(camera);
        ListVisible(displayList);
    }

    private void ListVisible(DisplayList displayList, List<AboveRing>? tops = null)
    {
        var pass = tree.NextPass();
        foreach (var batch in order.Visible)
            displayList.Add(batch, pass, tops);
    }
}
