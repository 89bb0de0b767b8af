using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a camera in the shape of the stages, in the middle of a wider screen.</summary>
public sealed class ClampedCameraGate : Component
{
    private Vector2 lastDevice;
    private float? lastAspect;

    public Camera? EngineCamera { get; set; }

    public void ResetAspect()
    {
        if (EngineCamera == null)
            return;
        EngineCamera!.ResetAspect();
        EngineCamera.Viewport = new(0, 0, 1, 1);
        lastAspect = EngineCamera.Aspect;
    }

    protected override void OnCreated() => EngineCamera = GetComponent<Camera>();

    protected override void OnUpdate() => SetCameraAspectToTarget();

    protected override void OnDisabled() => ResetAspect();

    private void SetCameraAspectToTarget()
    {
        if (EngineCamera == null)
            return;
        var device = Host.Part<GameScreen>().Size;
        var (width, height) = CameraUtility.RenderTextureClampedReferenceScreenSize;
        if (width == 0 || height == 0 || device.X == 0 || device.Y == 0)
            return;

        var aspect = (float)width / height;
        if (lastAspect == aspect && Vector2.DistanceSquared(lastDevice, device) < 0.00001f)
            return;
        (lastDevice, lastAspect) = (device, aspect);

        EngineCamera!.Aspect = aspect;
        var part = aspect / (device.X / device.Y);
        EngineCamera.Viewport = new(Math.Max(1 - part, 0) * 0.5f, 0, part, 1);
    }
}
