using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A part of an effect that flies to its place: from the user of the ability, or from a place of its own.</summary>
public sealed class EffectFlight : Component
{
    /// <summary>When the user is the target, it is thrown up beside them.</summary>
    private static readonly Vector3 beside = new(-190, 40, 0);
    private const float Near = 60;

    [Authored] private float seconds = 0.35f;
    [Authored] private float delay;

    /// <summary>Seen from the end of the way. Without it the way begins at the user.</summary>
    [Authored] private Vector2 from;

    /// <summary>How far above the straight line it is halfway.</summary>
    [Authored] private float arc;

    /// <summary>Degrees by which it turns.</summary>
    [Authored] private float turn;
    [Authored] private string ease = "OutSine";

    /// <param name="user">A place in the world; none when the user isn't visible.</param>
    public void Begin(Vector3? user, float battleSpeed)
    {
        var (end, rest) = (Transform.LocalPosition, Transform.LocalEulerAngles);
        var start = end + new Vector3(from, 0);
        if (from == default)
        {
            var place = user is { } there && Transform.Parent is { } around ? around.InverseTransformPoint(there) with { Z = end.Z } : end;
            start = Vector3.Distance(place, end) > Near ? place : end + beside;
        }
        Go(0);
        Tween.Value(SceneObject, 0, 1, seconds / battleSpeed, Go).After(delay / battleSpeed).Ease(ease);

        void Go(float way)
        {
            if (IsDestroyed)
                return;
            Transform.LocalPosition = Vector3.Lerp(start, end, way) + new Vector3(0, arc * 4 * way * (1 - way), 0);
            Transform.LocalEulerAngles = rest with { Z = rest.Z + turn * way };
        }
    }
}
