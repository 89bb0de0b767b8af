using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Lets touches reach what a camera shows in the world: every <see cref="TapShape"/>, wherever it is just now, then the ground below them.
/// Canvases of the screen come first.
/// </summary>
public sealed class WorldTaps : Component, IWorldRaycaster
{
    [Authored] private Camera? camera;

    /// <summary>Hit where no shape is, so that a wheel turned over bare ground reaches somebody.</summary>
    [Authored] private SceneObject? ground;

    private readonly List<TapShape> found = [];

    public Camera? Camera { get => camera ??= GetComponent<Camera>(); set => camera = value; }

    void IWorldRaycaster.Raycast(Vector2 screen, List<RaycastHit> hits)
    {
        if (Camera is not { IsRunning: true } seenBy)
            return;
        found.Clear();
        foreach (var shape in Host.Part<TapShapes>().All)
        {
            if ((seenBy.CullingMask & 1 << shape.SceneObject.Layer) != 0 && shape.IsHit(screen, seenBy))
                found.Add(shape);
        }
        found.Sort(static (a, b) => a.CompareTo(b));
        foreach (var shape in found)
            hits.Add(new(shape.SceneObject, seenBy));
        if (ground is { ActiveInHierarchy: true })
            hits.Add(new(ground, seenBy));
    }

    protected override void OnEnabled() => Host.Part<EventSystem>().WorldRaycasters.Add(this);

    protected override void OnDisabled() => Host.Part<EventSystem>().WorldRaycasters.Remove(this);
}

/// <summary>Takes touches for something in the world, and moves, grows and turns with it.</summary>
public sealed class TapShape : Component
{
    /// <summary>What takes touches, in the own space. Without a size, all that the renderer beside it covers now.</summary>
    [Authored] private Rect area;

    /// <summary>How far beyond that a finger may miss.</summary>
    [Authored] private float margin;
    [Authored] private bool isOval;

    private WorldRenderer? renderer;

    private Rect Area
    {
        get
        {
            renderer ??= GetComponent<WorldRenderer>();
            return (area.Width > 0 ? area : renderer?.LocalBounds ?? default).Grow(margin);
        }
    }

    public bool IsHit(Vector2 screen, Camera camera)
    {
        if (!ScreenMapping.TryToLocal(Transform, camera, screen, out var local))
            return false;
        var place = Area;
        if (!place.Contains(local))
            return false;
        return !isOval || ((local - place.Center) / (place.Size / 2)).LengthSquared() <= 1;
    }

    /// <summary>Nearest first: the drawing order backwards.</summary>
    internal int CompareTo(TapShape other)
    {
        var (layer, otherLayer) = (renderer?.SortingLayer ?? 0, other.renderer?.SortingLayer ?? 0);
        if (layer != otherLayer)
            return otherLayer - layer;
        var (order, otherOrder) = (renderer?.SortingOrder ?? 0, other.renderer?.SortingOrder ?? 0);
        return order != otherOrder ? otherOrder - order : Transform.Position.Z.CompareTo(other.Transform.Position.Z);
    }

    protected override void OnEnabled() => Host.Part<TapShapes>().All.Add(this);

    protected override void OnDisabled() => Host.Part<TapShapes>().All.Remove(this);
}

internal sealed class TapShapes
{
    public TapShapes(Host host) => _ = host;

    public List<TapShape> All { get; } = [];
}
