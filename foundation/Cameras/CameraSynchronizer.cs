using Nightlore.Engine;

namespace Brindle;

/// <summary>Copies the position, rotation and lens of one camera to another, after everything else that moves cameras in a frame.</summary>
public sealed class CameraSynchronizer : Component
{
    [Authored] private Camera? targetCamera;
    [Authored] private Camera? sourceCamera;
    private IDisposable? step;

    public Camera? TargetCamera { get => targetCamera; set => targetCamera = value; }
    public Camera? SourceCamera { get => sourceCamera; set => sourceCamera = value; }

    public void Synchronize()
    {
        if (targetCamera == null || sourceCamera == null)
            return;
        var (target, source) = (targetCamera!, sourceCamera!);
        target.Transform.Position = source.Transform.Position;
        target.Transform.Rotation = source.Transform.Rotation;
        target.UsesPhysicalLens = source.UsesPhysicalLens;
        target.NearClipPlane = source.NearClipPlane;
        target.FarClipPlane = source.FarClipPlane;
        target.OrthographicSize = source.OrthographicSize;
        target.FieldOfView = source.FieldOfView;
        target.Aspect = source.Aspect;
        if (target.UsesPhysicalLens)
            target.Lens = source.Lens;
    }

    protected override void OnEnabled() => step = Host.On(FrameStep.LateTicks, Synchronize);

    protected override void OnDisabled() => step?.Dispose();
}
