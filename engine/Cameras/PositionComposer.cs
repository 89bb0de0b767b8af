using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Moves a virtual camera so that the followed object appears at a given place on the screen. The distance to the object doesn't change.</summary>
public sealed class PositionComposer : Component
{
    /// <summary>The part of a distance that is left after the damping time.</summary>
    private const float Rest = 0.01f;

    [Authored] private Vector3 damping = new(1, 1, 1);
    [Authored] private Vector3 targetOffset;
    [Authored] private Vector2 screenPosition;
    [Authored] private Vector2 hardLimitSize = Vector2.One;

    /// <summary>The seconds in which the camera reaches its place, for each axis of its view.</summary>
    public Vector3 Damping { get => damping; set => damping = value; }

    /// <summary>The way from the followed object to the point that appears at <see cref="ScreenPosition"/>.</summary>
    public Vector3 TargetOffset { get => targetOffset; set => targetOffset = value; }

    /// <summary>The place on the screen where the point appears: 0 is the middle, 0.5 the right or upper edge.</summary>
    public Vector2 ScreenPosition { get => screenPosition; set => screenPosition = value; }

    /// <summary>The size of the box around that place which the point never leaves, however slow the camera is.</summary>
    public Vector2 HardLimitSize { get => hardLimitSize; set => hardLimitSize = value; }

    internal Vector3 Place(Vector3 target, in CameraState state, float seconds)
    {
        var toView = Quaternion.Inverse(state.RawRotation);
        var point = Vector3.Transform(target + targetOffset - state.RawPosition, toView);
        var height = state.Lens.Orthographic ? 2 * state.Lens.OrthographicSize : 2 * point.Z * MathF.Tan(state.Lens.FieldOfView * MathF.PI / 360);
        var view = new Vector2(height * state.Lens.Aspect, height);

        var way = new Vector2(point.X, point.Y) - screenPosition * view;
        var moved = seconds < 0 ? way : new(Damp(way.X, damping.X, seconds), Damp(way.Y, damping.Y, seconds));
        var limit = Vector2.Max(Vector2.Zero, hardLimitSize) * view / 2;
        moved = way - Vector2.Clamp(way - moved, -limit, limit);
        return state.RawPosition + Vector3.Transform(new(moved, 0), state.RawRotation);
    }

    private static float Damp(float way, float damping, float seconds) =>
        damping <= 0 ? way : way * (1 - MathF.Exp(MathF.Log(Rest) * seconds / damping));
}
