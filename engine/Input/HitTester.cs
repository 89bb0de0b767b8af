using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Finds what the mouse hits, and what the keyboard can reach.</summary>
internal sealed class HitTester(Host host)
{
    private readonly CanvasTree tree = host.Part<CanvasTree>();
    private readonly SceneRenderer renderer = host.Part<SceneRenderer>();
    private readonly DrawOrder order = new(host.Part<CanvasTree>());
    private readonly List<Camera> cameras = [];

    /// <summary>
    /// Whether an object's canvas is drawn above that of another object, if both have one. A part of its screen that is lifted above the rest doesn't count.
    /// </summary>
    internal bool IsAbove(Transform item, Transform other)
    {
        var overlays = order.FindOverlays();
        return PlaceOf(other) is >= 0 and var place && place < PlaceOf(item);

        int PlaceOf(Transform part)
        {
            for (var at = part; at is not null; at = at.Parent)
            {
                if (overlays.FindIndex(x => ReferenceEquals(x.Canvas!.Transform, at)) is >= 0 and var own)
                    return own;
            }
            return -1;
        }
    }

    /// <summary>Finds the graphics under a point of the screen, nearest first, which is the drawing order backwards.</summary>
    internal void FindHits(Vector2 screen, List<RaycastHit> hits)
    {
        order.FindOverlays();
        FindHits(null, screen, hits);
        cameras.Clear();
        for (var i = 0; i < renderer.Cameras.Count; i++)
        {
            if (renderer.Cameras[i] is { TargetTexture: null } camera && camera.Kind != CameraKind.Overlay)
                cameras.Add(camera);
        }
        DrawOrder.SortByDepth(cameras);
        for (var i = cameras.Count - 1; i >= 0; i--)
        {
            var camera = cameras[i];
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
            order.FindVisible(camera);
        var pass = tree.NextPass();
        for (var i = order.Visible.Count - 1; i >= 0; i--)
        {
            var items = order.Visible[i].Items;
            for (var j = items.Count - 1; j >= 0; j--)
            {
                if (items[j] is (Graphic { RaycastTarget: true } graphic, { } node) && node.IsVisible(pass) && node.TakesHits(pass)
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

    /// <summary>
    /// Finds the running components of a class on the canvases in front of the world. Put them into a list before looking for hits,
    /// because that search reuses the list of canvases.
    /// </summary>
    private IEnumerable<T> FindOnOverlays<T>() where T : Component =>
        order.FindOverlays().Select(static x => x.Root!).Distinct().SelectMany(static x => x.GetComponentsInChildren<T>())
            .Distinct().Where(static x => x.IsRunning);

    internal static bool IsBeside(Selectable item) => item.SceneObject.GetComponentInParent<BesideScreens>() is not null;

    /// <summary>Whether a tap reaches the control in its middle or near one of its ends. Other buttons may cover some of these points.</summary>
    internal bool IsReached(Selectable item) =>
        item.Transform is RectTransform rect && CanvasGroup.AlphaOf(rect) > 0
            && IsHit(rect, x => ReferenceEquals(EventSystem.FindHandler<ISelect>(x), item.SceneObject));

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
            if (at.SceneObject.GetComponent<Canvas>() is { Enabled: false }
                || at.SceneObject.GetComponent<CanvasGroup>() is { Enabled: true, BlocksRaycasts: false })
            {
                return false;
            }
        }
        return CanvasGroup.AlphaOf(item) > 0;
    }
}
