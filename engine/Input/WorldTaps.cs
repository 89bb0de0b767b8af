using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Lets touches reach what a camera shows in the world: every <see cref="TapShape"/>, wherever it is just now, then the ground below them.
/// Canvases of the screen come first.
/// </summary>
public sealed class WorldTaps : Component, IWorldRaycaster
{
    [Authored] private Camera? camera;

    /// <summary>Hit where no shape is, so that the mouse wheel works over bare ground, too.</summary>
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

    /// <summary>
    /// Returns the nearest object in the arrow's direction that can be opened, even out of sight; without a start, the one nearest to the middle of the view.
    /// </summary>
    /// <param name="map">The area of the map. Objects outside of it are left out, because they can't be brought into view.</param>
    public SceneObject? FindStop(SceneObject? from, Key arrow, Rect map)
    {
        if (Camera is not { IsRunning: true } seenBy)
            return null;
        var start = from is null ? seenBy.Transform.Position : from.Transform.Position;
        var direction = arrow switch { Key.Left => -Vector2.UnitX, Key.Right => Vector2.UnitX, Key.Up => Vector2.UnitY, _ => -Vector2.UnitY };
        var (nearest, min) = ((SceneObject?)null, float.MaxValue);
        foreach (var shape in Host.Part<TapShapes>().All)
        {
            var item = shape.SceneObject;
            var place = new Vector2(item.Transform.Position.X, item.Transform.Position.Y);
            if (ReferenceEquals(item, from) || (seenBy.CullingMask & 1 << item.Layer) == 0 || item.GetComponent<ISubmit>() is null || !map.Contains(place))
                continue;
            var between = place - new Vector2(start.X, start.Y);
            var ahead = Vector2.Dot(between, direction);
            var aside = MathF.Abs(Vector2.Dot(between, new(direction.Y, direction.X)));
            var distance = from is null ? between.Length() : ahead <= 0 || aside > 2 * ahead ? float.MaxValue : ahead + 2 * aside;
            if (distance < min)
                (nearest, min) = (item, distance);
        }
        return nearest;
    }

    protected override void OnEnabled() => Host.Part<EventSystem>().WorldRaycasters.Add(this);

    protected override void OnDisabled() => Host.Part<EventSystem>().WorldRaycasters.Remove(this);
}

internal sealed class TapShapes
{
    public List<TapShape> All { get; } = [];
}
