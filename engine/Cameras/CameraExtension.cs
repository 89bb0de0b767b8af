namespace Nightlore.Engine;

/// <summary>Corrects what the virtual camera on the same object has found, after each stage.</summary>
public abstract class CameraExtension : Component
{
    /// <summary>Lower acts earlier within a stage.</summary>
    public virtual int ActingOrder => 0;

    /// <param name="seconds">Negative when the camera cuts to its place.</param>
    public abstract void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds);
}
