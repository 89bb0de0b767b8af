namespace Nightlore.Engine;

/// <summary>Corrects the view that the virtual camera on the same object has calculated, after each stage.</summary>
public abstract class CameraExtension : Component
{
    /// <summary>Extensions with a lower order act earlier within a stage.</summary>
    public virtual int ActingOrder => 0;

    /// <param name="seconds">The time since the last frame; negative when the camera jumps to its place.</param>
    public abstract void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds);
}
