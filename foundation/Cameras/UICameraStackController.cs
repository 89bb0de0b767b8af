using Nightlore.Engine;

namespace Brindle;

/// <summary>Draws a view with a camera of its own, on top of the main camera's stack.</summary>
public sealed class UICameraStackController : Component
{
    [Authored] private Camera? m_CustomCamera;
    [Inject] private CameraManager cameraManager = null!;

    /// <summary>The camera to use instead of a new one. It belongs to the view.</summary>
    public Camera? CustomCamera { get => m_CustomCamera; set => m_CustomCamera = value; }
    public Camera? UICamera { get; private set; }

    public Camera GetOrCreateUICamera() => UICamera ??= m_CustomCamera != null ? m_CustomCamera! : CameraManager.NewUICamera();

    public void Push()
    {
        var camera = GetOrCreateUICamera();
        GetComponent<IVisualCanvasBase>()?.RenderWithUICamera(camera, canDestroyCamera: camera != m_CustomCamera);
        camera.Kind = CameraKind.Overlay;
        camera.CullingMask |= Layers.MaskOf(Layers.UI);
        cameraManager.MainGameCamera.Live()?.PushToStack(camera);
    }

    public void Pop()
    {
        if (UICamera is not null)
            cameraManager.MainGameCamera.Live()?.PopFromStack(UICamera);
    }

    protected override void OnDestroyed()
    {
        if (UICamera is not { IsDestroyed: false } camera || camera.Transform.Parent is not null)
            return;
        Pop();
        camera.SceneObject.Destroy();
    }
}
