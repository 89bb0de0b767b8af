using Nightlore.Engine;

namespace Brindle;

/// <summary>Knows the main camera, and makes cameras for screens that bring none.</summary>
[GameEntryPointInitializeAfter(typeof(IAssetCatalogService))]
public sealed class CameraManager : IGameEntryPointInitializerAsync
{
    private readonly Host host = Host.Current;
    private Camera? uiCamera;

    /// <summary>None until the start is over, and in scenes without one.</summary>
    public IMainGameCamera? MainGameCamera { get; set; }

    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        MainGameCamera = host.Part<SceneRenderer>().Main?.GetComponent<IMainGameCamera>();
        return Task.CompletedTask;
    }

    public Camera GetOrCreateUICamera() => uiCamera != null ? uiCamera! : uiCamera = NewUICamera();

    /// <summary>A camera of its own on top of the main camera's stack, and its place there.</summary>
    public (Camera Camera, int StackIndex) CreateTemporaryUICameraStack()
    {
        if (MainGameCamera.Live() is not { } main)
            throw new InvalidOperationException("There is no main game camera whose stack could take another one.");
        var camera = NewUICamera();
        return (camera, main.PushToStack(camera));
    }

    /// <summary>Sees the user interface only: the world is the main camera's.</summary>
    internal static Camera NewUICamera()
    {
        var camera = new SceneObject("UICamera").AddComponent<Camera>();
        (camera.Kind, camera.CullingMask) = (CameraKind.Overlay, Layers.MaskOf(Layers.UI));
        return camera;
    }
}
