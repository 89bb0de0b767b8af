using System.Numerics;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves a trail of light along a way; it rests at the end and starts again. A trail that leaves stands still until its light has faded.</summary>
public sealed class WarTrail : Component
{
    [Authored] private float seconds = 1;
    [Authored] private float rest = 1;

    private Vector2 from, to;
    private float side, elapsed;
    private bool goesBack;

    /// <param name="backwards">The way was laid out from the other end, and its bend follows that direction.</param>
    public void Walk(Vector2 start, Vector2 end, float aside, bool backwards)
    {
        (from, to, side, elapsed, goesBack) = (start, end, aside, Host.Random.NextSingle() * seconds, backwards);
        Place();
    }

    public void Leave()
    {
        Enabled = false;
        Tween.Delay(SceneObject, GetComponentsInChildren<TrailRenderer>().Max(static x => x.Time), SceneObject.Destroy);
    }

    protected override void OnUpdate()
    {
        elapsed += Host.Time.Delta;
        if (elapsed > seconds + rest)
        {
            elapsed = 0;
            Place();
            foreach (var light in GetComponentsInChildren<TrailRenderer>())
                light.Clear();
        }
        Place();
    }

    private void Place()
    {
        var along = Vector2.Normalize(to - from);
        var part = Math.Min(elapsed / seconds, 1);
        var at = (goesBack ? WarMapPlan.Along(to, from, 1 - part) : WarMapPlan.Along(from, to, part)) + new Vector2(-along.Y, along.X) * side;
        Transform.LocalPosition = new(at, Math.Min(from.Y, to.Y) - 1);
    }
}
