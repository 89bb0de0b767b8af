/*
 * Compares the ratio of the target's sides with the last known one in each update, writes aspect
 * and full viewport to the camera only when they differ, and resets both on disabling.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a camera's aspect ratio equal to that of the target it draws to.</summary>
public sealed class ClampedCameraGate : Component
{
    /// <summary>
    /// Null until the first write or reset, and null equals no ratio, so the first update with a
    /// usable target writes.
    /// </summary>
    private float? lastAspect;

    public Camera? EngineCamera { get; set; }

    public void ResetAspect()
    {
        if (EngineCamera == null)
            return;
        EngineCamera!.ResetAspect();
        EngineCamera.Viewport = new(0, 0, 1, 1);
        // Remembers the aspect after the reset, so a later update writes only if the target's
        // ratio differs from it.
        lastAspect = EngineCamera.Aspect;
    }

    protected override void OnCreated() => EngineCamera = GetComponent<Camera>();

    protected override void OnUpdate() => SetCameraAspectToTarget();

    protected override void OnDisabled() => ResetAspect();

    private void SetCameraAspectToTarget()
    {
        if (EngineCamera == null)
            return;
        var target = EngineCamera!.TargetSize;
        // A zero side gives no usable ratio. A resize from 1920x1080 to 1280x720 keeps 1.78 and
        // ends here.
        if (target.X == 0 || target.Y == 0 || lastAspect == target.X / target.Y)
            return;
        lastAspect = target.X / target.Y;
        (EngineCamera.Aspect, EngineCamera.Viewport) = (lastAspect.Value, new(0, 0, 1, 1));
    }
}
