using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// A stage: objects moved onto its layer are seen by its camera only, and its texture shows them elsewhere, blended as one picture.
/// </summary>
public sealed class RuntimeRenderTextureData : IDisposable
{
    private readonly Material? sharedMaterial;
    private RenderTextureProvider? provider;
    private RenderTexture? renderTexture;
    private bool disposedValue;

    internal RuntimeRenderTextureData(RenderTextureProvider provider, Material? sharedMaterial, (int Width, int Height) size, int layer)
    {
        (this.provider, this.sharedMaterial, Layer) = (provider, sharedMaterial, layer);
        renderTexture = new(size.Width, size.Height) { Name = $"{nameof(RuntimeRenderTextureData)}-{layer}" };
        renderTexture.Create();
    }

    /// <summary>The stage's index, from 0 to 7.</summary>
    public int Layer { get; }
    public int SceneObjectLayer => RenderTextureProvider.RenderTextureLayerMaskEnd - Layer;
    public int CurrentLayerAsMask => 1 << SceneObjectLayer;
    public RenderTexture? AttachedRenderTexture => renderTexture;

    /// <summary>The camera whose view the stage shows.</summary>
    public Camera? BaseCamera { get; set; }

    /// <summary>The stage's own camera, if it made one.</summary>
    public Camera? RenderTextureCamera { get; set; }

    public event Action? OnChanged;

    /// <summary>Raised before the texture is disposed.</summary>
    public event Action? OnWillRelease;

    /// <summary>Makes a camera that sees only the stage and follows the given one.</summary>
    public Camera CreateRenderTextureCameraFrom(Camera baseCamera)
    {
        BaseCamera = baseCamera;
        var camera = new SceneObject($"RenderTexture_{Layer}_Cam").AddComponent<Camera>();
        camera.CopyFrom(baseCamera);
        (camera.Kind, camera.Clear, camera.BackgroundColor) = (CameraKind.Base, ClearKind.Colour, Color.Clear);

        var follower = camera.SceneObject.GetOrAddComponent<CameraSynchronizer>();
        (follower.SourceCamera, follower.TargetCamera) = (baseCamera, camera);
        follower.Synchronize();
        RenderTextureCamera = camera;
        ApplyLayerToCameraCullingMask(camera);
        return camera;
    }

    /// <summary>Makes an existing camera draw the stage, and nothing else.</summary>
    public void UseExternalCameraForRender(Camera camera)
    {
        BaseCamera = camera;
        ApplyLayerToCameraCullingMask(camera);
    }

    public void ApplyLayerToCameraCullingMask(Camera camera)
    {
        if (camera.GetComponent<RuntimeRenderTextureCameraOverride>() is { } own)
        {
            own.ApplyLayerToCameraCullingMask(CurrentLayerAsMask);
            own.ApplyRenderTextureToCamera(renderTexture);
            return;
        }
        camera.CullingMask = CurrentLayerAsMask;
        camera.TargetTexture = renderTexture;
    }

    /// <summary>Moves an object onto the stage.</summary>
    public void SetCullingLayerForSceneObject(SceneObject item, bool recursively)
    {
        var visitsChildren = recursively;
        if (item.GetComponent<RuntimeRenderTextureSceneObjectLayerOverride>() is { } own)
        {
            own.SetLayerOverride(SceneObjectLayer, forced: false);
            visitsChildren &= !own.DontAutomaticallySetLayerRecursively;
        }
        else
            item.Layer = SceneObjectLayer;

        for (var i = 0; visitsChildren && i < item.Transform.ChildCount; i++)
            SetCullingLayerForSceneObject(item.Transform.GetChild(i).SceneObject, recursively);
    }

    public static void ApplyCustomLayerToSceneObject(int layer, SceneObject item) => item.SetLayerDescending(layer);

    /// <summary>Shows the stage's picture in front of its camera's view, at a distance.</summary>
    public RenderTextureFullScreenMeshRenderer CreateFullScreenRenderer(float z)
    {
        var camera = RenderTextureCamera ?? throw new InvalidOperationException($"The stage {Layer} has no camera of its own to show a picture to.");
        var quad = new SceneObject($"RenderTexture{Layer}_Quad", camera.Transform);
        quad.Transform.LocalPosition = new(0, 0, z);
        var renderer = quad.AddComponent<RenderTextureFullScreenMeshRenderer>();
        (renderer.SharedMaterial, renderer.SortingLayerID, renderer.SortingOrder) = (sharedMaterial, 0, 10100);
        renderer.InitializeMeshAndStage(this);
        return renderer;
    }

    /// <summary>Applies the stage to its camera again, and notifies everything that shows the stage.</summary>
    public void Refresh()
    {
        if (BaseCamera != null)
            ApplyLayerToCameraCullingMask(RenderTextureCamera != null ? RenderTextureCamera! : BaseCamera!);
        OnChanged?.Invoke();
    }

    /// <summary>Releases the stage. Its objects stay on its layer until the caller that moved them moves them back.</summary>
    public void Release() => provider?.Release(this);

    public void RemoveProviderInternal() => provider = null;

    public void Dispose()
    {
        if (disposedValue)
            return;
        if (provider is not null)
            throw new InvalidOperationException("Calling dispose directly can cause memory leaks, use Release() instead.");
        disposedValue = true;

        OnWillRelease?.Invoke();
        OnWillRelease = OnChanged = null;
        if (BaseCamera != null && BaseCamera!.TargetTexture == renderTexture)
            BaseCamera.TargetTexture = null;
        if (RenderTextureCamera != null)
        {
            // The camera exists until the end of the frame, and must not draw to a disposed texture.
            RenderTextureCamera!.SceneObject.SetActive(false);
            RenderTextureCamera.SceneObject.Destroy();
        }
        renderTexture?.Dispose();
        renderTexture = null;
    }
}
