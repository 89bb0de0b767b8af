using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps all that a camera sees within the scene, also while it zooms, rolls and trembles.</summary>
public sealed class AxisAlignedBoundingBoxConfiner : CameraExtension
{
    private const float LeastZoom = 0.1f;

    private DialogueScene? scene;
    private Recomposer? recomposer;

    /// <summary>Behind zoom and roll.</summary>
    public override int ActingOrder => 100;

    public override void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds)
    {
        if (scene == null)
            scene = camera.GetComponentInParent<DialogueScene>();
        if (scene == null)
            return;
        if (stage == CameraStage.Body)
            Confine(camera, scene!, ref state);
        else if (stage == CameraStage.Finalize)
            HideEdges(scene!, ref state);
    }

    private void Confine(VirtualCamera camera, DialogueScene scene, ref CameraState state)
    {
        var bounds = scene.GetConfinerBounds();
        state.Lens.OrthographicSize = Math.Min(state.Lens.OrthographicSize, bounds.Extents.Y);
        if (recomposer == null)
            recomposer = camera.GetComponent<Recomposer>();

        var height = HalfHeightAt(0, scene, state) * MathF.Abs(recomposer != null ? recomposer!.ZoomScale : 1);
        MoveInto(bounds, HalfViewOf(state, height), scene, ref state);
    }

    /// <summary>
    /// What trembles needs room around its view. Where the background has none to spare, the camera comes a little nearer.
    /// </summary>
    private static void HideEdges(DialogueScene scene, ref CameraState state)
    {
        var bounds = scene.GetPictureBounds();
        var background = scene.BackgroundFrame is { } frame ? scene.Transform.InverseTransformPoint(frame.Transform.Position).Z : 0;
        var half = HalfViewOf(state, HalfHeightAt(background, scene, state));
        var room = new Vector2(bounds.Extents.X, bounds.Extents.Y) - state.Tremble;
        var zoom = Math.Clamp(Math.Min(room.X / half.X, room.Y / half.Y), LeastZoom, 1);
        state.Lens.OrthographicSize *= zoom;
        state.Lens.FieldOfView = 2 * MathF.Atan(MathF.Tan(state.Lens.FieldOfView * MathF.PI / 360) * zoom) * 180 / MathF.PI;
        MoveInto(bounds, half * zoom, scene, ref state);
    }

    /// <summary>Of what is seen at a depth of the scene; people stand at 0.</summary>
    private static float HalfHeightAt(float depth, DialogueScene scene, in CameraState state) => state.Lens.Orthographic
        ? state.Lens.OrthographicSize
        : MathF.Abs((depth - scene.Transform.InverseTransformPoint(state.Position).Z) * MathF.Tan(state.Lens.FieldOfView * MathF.PI / 360));

    /// <summary>Moves the view into the box. A view that is larger than the box is centred in it.</summary>
    private static void MoveInto(Box bounds, Vector2 half, DialogueScene scene, ref CameraState state)
    {
        var at = scene.Transform.InverseTransformPoint(state.Position);
        var room = Vector3.Max(bounds.Extents - new Vector3(half, 0), Vector3.Zero);
        var inside = Vector3.Clamp(at, bounds.Center - room, bounds.Center + room) with { Z = at.Z };
        if (inside == at)
            return;
        var way = scene.Transform.TransformPoint(inside) - state.Position;
        var forward = Vector3.Transform(Vector3.UnitZ, state.RawRotation);
        state.PositionCorrection += way - forward * Vector3.Dot(way, forward);
    }

    /// <summary>Half of the upright box around a view that may be rolled.</summary>
    private static Vector2 HalfViewOf(in CameraState state, float height)
    {
        var right = Vector3.Transform(Vector3.UnitX, state.Rotation) * (height * state.Lens.Aspect);
        var up = Vector3.Transform(Vector3.UnitY, state.Rotation) * height;
        return new(MathF.Abs(right.X) + MathF.Abs(up.X), MathF.Abs(right.Y) + MathF.Abs(up.Y));
    }
}

/// <summary>The farther an orthographic camera stands from the stage, the more it sees.</summary>
public sealed class OrthosizeAdjustedByTransformZ : CameraExtension
{
    public override void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds)
    {
        if (stage == CameraStage.Body)
            state.Lens.OrthographicSize = Math.Clamp(MathF.Abs(state.RawPosition.Z) / 2, 0.001f, 100);
    }
}
