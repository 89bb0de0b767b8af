using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a camera at one aspect ratio and size.</summary>
public sealed class CameraCustomAspect : Component
{
    [Authored] private float startingOrthographicSize = 2;
    [Authored] private float aspect = 0.46153846f;
    [Authored] private bool useCustomAspect = true;
    private Camera? camera;

    private Camera? Camera => camera = camera == null ? GetComponent<Camera>() : camera;

    public void ResetAspect() => Camera.Live()?.ResetAspect();

    protected override void OnEnabled()
    {
        if (useCustomAspect && Camera is { } found)
            found.Aspect = aspect;
    }

    protected override void OnUpdate()
    {
        if (Camera is not { } found)
            return;
        found.Aspect = aspect;
        found.OrthographicSize = startingOrthographicSize;
    }

    protected override void OnDisabled() => ResetAspect();
}
