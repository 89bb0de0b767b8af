using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The motion of everything that scrolls: it glides, springs back, follows a finger and turns with the wheel.</summary>
internal static class ScrollMotion
{
    /// <summary>The distance in points that a notch of the wheel scrolls at a sensitivity of 1.</summary>
    public const float PointsPerNotch = 120;

    /// <summary>Distances and speeds whose square is below this count as zero.</summary>
    public const float Nothing = 1e-10f;

    /// <summary>Speeds below 1 point per second end a movement.</summary>
    public static float CutOff(float velocity) => MathF.Abs(velocity) < 1 ? 0 : velocity;

    /// <summary>A critically damped spring that never passes its target.</summary>
    public static float SmoothDamp(float current, float target, ref float velocity, float smoothTime, float dt)
    {
        var omega = 2 / MathF.Max(0.0001f, smoothTime);
        var decay = Maths.Damping.FastNegExp(omega * dt);
        var change = current - target;
        var temp = (velocity + omega * change) * dt;
        velocity = (velocity - omega * temp) * decay;
        var result = target + (change + temp) * decay;
        if (target - current > 0 != result > target)
            return result;
        velocity = 0;
        return target;
    }

    /// <summary>Returns how far content follows a pull beyond its edge: less and less with the distance, and never more than the view's size.</summary>
    public static float RubberDelta(float overStretching, float viewSize) =>
        (1 - 1 / (MathF.Abs(overStretching) * 0.55f / viewSize + 1)) * viewSize * (overStretching < 0 ? -1 : 1);

    /// <summary>The speed of a dragged content, evened out over some frames.</summary>
    public static Vector2 FollowSpeed(Vector2 velocity, Vector2 moved, float dt) =>
        Vector2.Lerp(velocity, moved / dt, Math.Clamp(dt * 10, 0, 1));

    /// <summary>
    /// Returns the distance that the wheel scrolls. Up and left lead to earlier content; an ordinary wheel also scrolls content that only moves sideways.
    /// </summary>
    public static Vector2 WheelDelta(Vector2 notches, bool horizontal, bool vertical)
    {
        if (vertical && !horizontal)
            notches = new(0, MathF.Abs(notches.X) > MathF.Abs(notches.Y) ? -notches.X : notches.Y);
        if (horizontal && !vertical)
            notches = new(MathF.Abs(notches.Y) > MathF.Abs(notches.X) ? -notches.Y : notches.X, 0);
        return -notches * PointsPerNotch;
    }

    /// <summary>
    /// The boxes of view and content, both in the view's space. Smaller content is extended to the view's size, on the side opposite to its pivot.
    /// </summary>
    public static (Rect View, Rect Content) Measure(RectTransform view, RectTransform? content)
    {
        var viewBounds = view.Rect;
        if (content == null)
            return (viewBounds, default);
        var bounds = ContentLayoutUtility.CalculateBounds(content, view);
        var excess = Vector2.Max(viewBounds.Size - bounds.Size, Vector2.Zero);
        var min = bounds.Min - excess * content.Pivot;
        return (viewBounds, new(min.X, min.Y, bounds.Width + excess.X, bounds.Height + excess.Y));
    }

    public static bool Differs(Rect a, Rect b) =>
        (a.Center - b.Center).LengthSquared() >= Nothing || (a.Size - b.Size).LengthSquared() >= Nothing * 4;
}
