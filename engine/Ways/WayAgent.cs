using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Walks to its destination, along a path of the <see cref="WayFinder"/> or straight without one. It always arrives, if necessary through walls.
/// </summary>
public sealed class WayAgent : Component
{
    /// <summary>Units a second when it walks across the screen. It moves slower up and down the screen, because the ground is seen at an angle.</summary>
    [Authored] private float speed = 1.5f;

    /// <summary>By how many degrees a second the direction it faces may turn. This doesn't change its path.</summary>
    [Authored] private float turningSpeed = 360;
    [Authored] private bool canMove;

    private readonly List<Vector2> way = [];
    private int next;
    private int version;
    private float? heading;

    public float Speed { get => speed; set => speed = value; }
    public float TurningSpeed { get => turningSpeed; set => turningSpeed = value; }
    public bool CanMove { get => canMove; set => canMove = value; }

    /// <summary>The target for the next <see cref="SearchPath"/>.</summary>
    public Vector2 Destination { get; set; }

    /// <summary>Its speed in the direction it faces; zero while it isn't walking.</summary>
    public Vector2 DesiredVelocity { get; private set; }

    public void SearchPath()
    {
        var at = new Vector2(Transform.Position.X, Transform.Position.Y);
        next = 0;
        if (WayFinder.Of(Host) is { } finder)
        {
            finder.Find(at, Destination, way);
            version = finder.Version;
            return;
        }
        way.Clear();
        way.Add(Destination);
    }

    protected override void OnUpdate()
    {
        DesiredVelocity = Vector2.Zero;
        if (!canMove)
        {
            heading = null;
            return;
        }
        var finder = WayFinder.Of(Host);
        if (finder is not null && finder.Version != version && next < way.Count)
            SearchPath();
        Walk(Host.Time.Delta, finder?.Grid.CellSize is { Y: > 0 } cell ? cell.X / cell.Y : 1);
    }

    private void Walk(float seconds, float foreshortening)
    {
        while (next < way.Count && seconds > 0)
        {
            var position = Transform.Position;
            var to = way[next] - new Vector2(position.X, position.Y);
            var length = to.Length();
            if (length < 1e-4f)
            {
                next++;
                continue;
            }
            var direction = to / length;
            var pace = speed / new Vector2(direction.X, direction.Y * foreshortening).Length();
            DesiredVelocity = Turn(direction, seconds) * pace;
            var step = MathF.Min(length, pace * seconds);
            Transform.Position = position + new Vector3(direction * step, 0);
            seconds -= step / pace;
            if (step >= length)
                next++;
        }
    }

    private Vector2 Turn(Vector2 direction, float seconds)
    {
        var wanted = MathF.Atan2(direction.Y, direction.X);
        var way = MathF.IEEERemainder(wanted - (heading ?? wanted), MathF.Tau);
        var most = turningSpeed * MathF.PI / 180 * seconds;
        heading = (heading ?? wanted) + Math.Clamp(way, -most, most);
        var (sin, cos) = MathF.SinCos(heading.Value);
        return new(cos, sin);
    }
}
