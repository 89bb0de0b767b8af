using Nightlore.Engine;

namespace Brindle;

/// <summary>Holds the main camera, and creates cameras for screens that have none.</summary>
[GameEntryPointInitializeAfter(typeof(IAssetCatalogService))]
public sealed class CameraManager : IGameEntryPointInitializerAsync
{
    private readonly Host host = Host.Current;
    private Camera? uiCamera;

    /// <summary>Null until the start is over, and in scenes without a main camera.</summary>
    public IMainGameCamera? MainGameCamera { get; set; }

    public Task? InitializeOnEntryAsync(CancellationToken cancel)
    {
        MainGameCamera = host.Part<SceneRenderer>().Main?.GetComponent<IMainGameCamera>();
        return Task.CompletedTask;
    }

    public Camera GetOrCreateUICamera() => uiCamera != null ? uiCamera! : uiCamera = NewUICamera();

    /// <summary>Creates a camera on top of the main camera's stack, and returns it with its index there.</summary>
    public (Camera Camera, int StackIndex) CreateTemporaryUICameraStack()
    {
        if (MainGameCamera.Live() is not { } main)
            throw new InvalidOperationException("There is no main game camera whose stack could take another one.");
        var camera = NewUICamera();
        return (camera, main.PushToStack(camera));
    }

    /// <summary>Creates a camera that draws only the user interface; the main camera draws the world.</summary>
    internal static Camera NewUICamera()
    {
        var camera = new SceneObject("UICamera").AddComponent<Camera>();
        (camera.Kind, camera.CullingMask) = (CameraKind.Overlay, Layers.MaskOf(Layers.UI));
        return camera;
    }
}
