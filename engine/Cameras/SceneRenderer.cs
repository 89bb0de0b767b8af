using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Draws a frame: first the cameras that draw into textures, each before the cameras that show its texture, then the others by depth, then overlay canvases.</summary>
public sealed class SceneRenderer
{
    private readonly Host host;
    private readonly CanvasTree tree;
    private readonly List<Camera> cameras = [];
    private readonly List<Camera> drawn = [];
    private readonly List<Camera> filling = [];
    private readonly List<DrawBatch> seen = [];
    private readonly ScenePicture once = new();
    private readonly FocusRing focus;
    private readonly Action<Painter> drawFocus;

    public SceneRenderer(Host host)
    {
        focus = new(host);
        drawFocus = focus.Draw;
        this.host = host;
        tree = host.Part<CanvasTree>();
    }

    public IReadOnlyList<Camera> Cameras => cameras;

    /// <summary>The first enabled base camera that draws to the screen.</summary>
    public Camera? Main => cameras.Find(x => x.TargetTexture is null && x.Kind == CameraKind.Base);

    internal void Add(Camera camera) => cameras.Add(camera);

    internal void Remove(Camera camera) => cameras.Remove(camera);

    /// <summary>Reads all pictures below an object that aren't in memory, in parallel. Completes when they can be drawn without waiting.</summary>
    public static Task WakePicturesAsync(SceneObject view)
    {
        var waking = new List<Task>();
        foreach (var drawable in view.GetComponentsInChildren<Drawable>())
        {
            if (drawable.ShownTexture is not { } picture)
                continue;
            picture.Wake();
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
    internal void List(ScenePicture picture)
    {
        FindCameras();
        while (filling.Count > 0)
            Fill(filling[0]);
        foreach (var camera in drawn)
            ListWithStack(camera, picture);

        FindOverlays();
        picture.AddView(null, Matrix4x4.Identity, host.Part<GameScreen>().Area);
        ListSeen(picture);
        picture.Add(drawFocus);
        if (focus.FindTops() is { Count: > 0 } tops)
            ListSeen(picture, tops);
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
        SortByDepth(drawn);
        SortByDepth(filling);
    }

    /// <summary>Sorts without changing the order of cameras with the same depth. An insertion sort, as there are few cameras and it allocates nothing.</summary>
    private static void SortByDepth(List<Camera> drawn)
    {
        for (var i = 0; i < drawn.Count; i++)
        {
            for (var j = i; j > 0 && drawn[j].Depth < drawn[j - 1].Depth; j--)
                (drawn[j], drawn[j - 1]) = (drawn[j - 1], drawn[j]);
        }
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
        FindSeen(camera);
        foreach (var batch in seen)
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
        texture.Picture.Start();
        ListWithStack(camera, texture.Picture);
        texture.PaintPicture();
    }

    private void ListWithStack(Camera camera, ScenePicture picture)
    {
        List(camera, picture);
        foreach (var overlay in camera.Stack)
        {
            if (overlay != null && overlay.IsRunning)
                List(overlay, picture);
        }
    }

    private void List(Camera camera, ScenePicture picture)
    {
        var area = new Rect(camera.Viewport.X * camera.TargetSize.X, camera.Viewport.Y * camera.TargetSize.Y, camera.PixelSize.X, camera.PixelSize.Y);
        picture.AddView(camera, camera.WorldToTarget, area);
        if (camera.Clear == ClearKind.Colour && camera.Kind == CameraKind.Base)
            picture.AddGround(camera.BackgroundColor);
        FindSeen(camera);
        ListSeen(picture);
    }

    private void ListSeen(ScenePicture picture, List<AboveRing>? tops = null)
    {
        var reading = tree.NewReading();
        foreach (var batch in seen)
            picture.Add(batch, reading, tops);
    }

    private void FindSeen(Camera camera)
    {
        seen.Clear();
        foreach (var batch in tree.Batches)
        {
            if (batch.Root is { } root)
            {
                var isSeen = root.Mode switch
                {
                    CanvasMode.Camera => root.WorldCamera == camera,
                    CanvasMode.World => (camera.CullingMask & 1 << batch.Layer) != 0,
                    _ => false,
                };
                if (!isSeen)
                    continue;
                batch.Distance = root.Mode == CanvasMode.Camera ? root.PlaneDistance : camera.DistanceTo(root.Transform.Position);
            }
            else
            {
                if ((camera.CullingMask & 1 << batch.Layer) == 0)
                    continue;
                batch.Distance = camera.DistanceTo(batch.Items[0].Drawable.Transform.Position);
            }
            // Scenes may be placed one behind the other. A camera shows only those that its far clip plane reaches.
            if (batch.Distance <= camera.FarClipPlane || batch.Root?.Mode == CanvasMode.Camera)
                Insert(batch);
        }
    }

    internal IReadOnlyList<DrawBatch> FindOverlays()
    {
        seen.Clear();
        foreach (var batch in tree.Batches)
        {
            if (batch.Root is { } root && (root.Mode == CanvasMode.Overlay || root.Mode == CanvasMode.Camera && root.WorldCamera == null))
            {
                batch.Distance = 0;
                Insert(batch);
            }
        }
        return seen;
    }

    /// <summary>Inserts a batch in drawing order: by sorting layer, sorting order, distance (far before near), then place in the hierarchy.</summary>
    private void Insert(DrawBatch batch)
    {
        var at = seen.Count;
        while (at > 0 && Order(batch, seen[at - 1]) < 0)
            at--;
        seen.Insert(at, batch);
    }

    private static int Order(DrawBatch a, DrawBatch b)
    {
        if (a.SortingLayer != b.SortingLayer)
            return a.SortingLayer - b.SortingLayer;
        if (a.SortingOrder != b.SortingOrder)
            return a.SortingOrder - b.SortingOrder;
        return a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance) : a.Sequence - b.Sequence;
    }

    /// <summary>Whether an object's canvas is drawn above that of another object, if both have one that shows something.</summary>
    internal bool IsAbove(Transform item, Transform other)
    {
        var overlays = FindOverlays();
        return PlaceOf(other) is >= 0 and var place && place < PlaceOf(item);

        int PlaceOf(Transform part)
        {
            var at = overlays.Count - 1;
            while (at >= 0 && !part.IsChildOf(overlays[at].Root!.Transform))
                at--;
            return at;
        }
    }

    /// <summary>Finds the graphics under a point of the screen, nearest first, which is the drawing order backwards.</summary>
    internal void FindHits(Vector2 screen, List<RaycastHit> hits)
    {
        FindOverlays();
        FindHits(null, screen, hits);
        FindCameras();
        for (var i = drawn.Count - 1; i >= 0; i--)
        {
            var camera = drawn[i];
            for (var j = camera.Stack.Count - 1; j >= 0; j--)
            {
                if (camera.Stack[j] is { IsRunning: true } overlay)
                    FindHits(overlay, screen, hits);
            }
            FindHits(camera, screen, hits);
        }
    }

    private void FindHits(Camera? camera, Vector2 screen, List<RaycastHit> hits)
    {
        if (camera is not null)
            FindSeen(camera);
        var reading = tree.NewReading();
        for (var i = seen.Count - 1; i >= 0; i--)
        {
            var items = seen[i].Items;
            for (var j = items.Count - 1; j >= 0; j--)
            {
                if (items[j] is (Graphic { RaycastTarget: true } graphic, { } node) && node.IsVisible(reading) && node.TakesHits(reading)
                    && ScreenMapping.TryToLocal(graphic.Transform, camera, screen, out var local) && graphic.IsHit(local) && node.LetsThrough(screen, camera))
                    hits.Add(new(graphic.SceneObject, camera));
            }
        }
    }

    /// <summary>Returns the controls that a tap can reach now or after scrolling, in reading order; bars that belong to no screen come last.</summary>
    internal List<Selectable> FindSelectables()
    {
        var found = FindOnOverlays<Selectable>().Where(static x => x.IsInteractable && x.SceneObject.GetComponent<NotByTab>() is null).ToList();
        found.RemoveAll(x => !IsReached(x) && !CanBeBrought(x.Transform));
        return [.. ReadingOrder.Sort(found.FindAll(static x => !IsBeside(x))), .. ReadingOrder.Sort(found.FindAll(IsBeside))];
    }

    /// <summary>Returns the first button in view that is disabled only for a moment.</summary>
    internal SceneObject? FindResting()
    {
        List<Selectable> resting = [.. FindOnOverlays<RestsAWhile>().Select(static x => x.GetComponentInParent<Selectable>()).OfType<Selectable>()
            .Where(static x => x is { IsRunning: true, IsInteractable: false })];
        return ReadingOrder.Sort(resting.FindAll(IsReached)).FirstOrDefault()?.SceneObject;
    }

    /// <summary>Finds the running components of a class on the canvases in front of the world. Put them into a list before looking for hits, because that search reuses the list of canvases.</summary>
    private IEnumerable<T> FindOnOverlays<T>() where T : Component =>
        FindOverlays().Select(static x => x.Root!).Distinct().SelectMany(static x => x.GetComponentsInChildren<T>()).Distinct().Where(static x => x.IsRunning);

    internal static bool IsBeside(Selectable item) => item.SceneObject.GetComponentInParent<BesideScreens>() is not null;

    /// <summary>Whether a tap reaches the control in its middle or near one of its ends. Other buttons may cover some of these points.</summary>
    internal bool IsReached(Selectable item) =>
        item.Transform is RectTransform rect && AlphaOf(rect) > 0 && IsHit(rect, x => ReferenceEquals(EventSystem.FindTaker<ISelect>(x), item.SceneObject));

    /// <summary>Whether an object above it in the hierarchy can scroll it into view, and the player can reach that object.</summary>
    private bool CanBeBrought(Transform item)
    {
        if (item is not RectTransform rect || !IsOpen(item))
            return false;
        for (var at = item.Parent; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<IReveals>() is Component { IsRunning: true } and IReveals view && view.CanBring(rect))
                return IsHit(view.View, x => x.Transform.IsChildOf(at)) || CanBeBrought(at);
        }
        return false;
    }

    private bool IsHit(RectTransform rect, Func<SceneObject, bool> isMeant)
    {
        var hits = host.Lists.Take<RaycastHit>();
        var isHit = false;
        var screen = host.Part<GameScreen>().Area;
        foreach (var part in (ReadOnlySpan<float>)[0.5f, 0.1f, 0.9f])
        {
            hits.Clear();
            var at = ScreenMapping.ToScreen(rect.TransformPoint(new(rect.Rect.XMin + rect.Rect.Width * part, rect.Rect.Center.Y, 0)), null);
            // Points outside the screen don't count: there, nothing covers objects that are hidden on the screen.
            if (!screen.Contains(at))
                continue;
            FindHits(at, hits);
            isHit |= hits.Count > 0 && isMeant(hits[0].Object);
        }
        host.Lists.Give(hits);
        return isHit;
    }

    /// <summary>Whether the object is visible and takes touches once it is scrolled into view.</summary>
    private static bool IsOpen(Transform item)
    {
        for (var at = item; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<Canvas>() is { Enabled: false } || at.SceneObject.GetComponent<CanvasGroup>() is { Enabled: true, BlocksRaycasts: false })
                return false;
        }
        return AlphaOf(item) > 0;
    }

    internal static float AlphaOf(Transform transform)
    {
        var alpha = 1f;
        for (var at = transform; at is not null; at = at.Parent)
        {
            if (at.SceneObject.GetComponent<CanvasGroup>() is not { IsRunning: true } group)
                continue;
            alpha *= group.Alpha;
            if (group.IgnoreParentGroups)
                break;
        }
        return alpha;
    }
}
