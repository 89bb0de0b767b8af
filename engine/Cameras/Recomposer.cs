namespace Nightlore.Engine;

/// <summary>Adds zoom and roll to the view of the virtual camera on the same object.</summary>
public sealed class Recomposer : CameraExtension
{
    [Authored] private float zoomScale = 1;
    [Authored] private float dutch;

    /// <summary>Multiplies the height of the view: values below 1 zoom in.</summary>
    public float ZoomScale { get => zoomScale; set => zoomScale = value; }

    /// <summary>The roll in degrees.</summary>
    public float Dutch { get => dutch; set => dutch = value; }

    public override void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds)
    {
        if (stage != CameraStage.Finalize)
            return;
        state.Lens.OrthographicSize *= zoomScale;
        state.Lens.FieldOfView = 2 * MathF.Atan(MathF.Tan(state.Lens.FieldOfView * MathF.PI / 360) * zoomScale) * 180 / MathF.PI;
        state.Roll += dutch;
    }
}
