/*
 * Lets a camera's object decide how a stage takes the camera over: RuntimeRenderTextureData looks
 * for this component and, if it finds one, passes the mask and then the texture here instead of
 * setting them itself.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Settings for how a camera takes part in a stage.</summary>
public sealed class RuntimeRenderTextureCameraOverride : Component
{
    [Authored] private bool m_DontApplyLayerToCameraCullingMask;
    [Authored] private bool m_ApplyCullingMaskToCamerasInStack;

    public bool DontApplyLayerToCameraCullingMask { get => m_DontApplyLayerToCameraCullingMask; set => m_DontApplyLayerToCameraCullingMask = value; }
    public bool ApplyCullingMaskToCamerasInStack { get => m_ApplyCullingMaskToCamerasInStack; set => m_ApplyCullingMaskToCamerasInStack = value; }
    public Camera? Camera => GetComponent<Camera>();

    public void ApplyLayerToCameraCullingMask(int mask)
    {
        if (Camera is not { } camera)
            return;
        if (!m_DontApplyLayerToCameraCullingMask)
            camera.CullingMask = mask;
        if (!m_ApplyCullingMaskToCamerasInStack)
            return;

        // Runs even if the camera above kept its own mask. A stacked camera that has this
        // component follows its own flags, so the mask may travel on into its stack.
        foreach (var stacked in camera.Stack)
        {
            if (stacked == null)
                continue;
            if (stacked.GetComponent<RuntimeRenderTextureCameraOverride>() is { } own)
                own.ApplyLayerToCameraCullingMask(mask);
            else
                stacked.CullingMask = mask;
        }
    }

    /// <summary>
    /// Unlike the mask, the texture goes to this camera alone, whatever the flags say.
    /// </summary>
    public void ApplyRenderTextureToCamera(RenderTexture? texture)
    {
        if (Camera is { } camera)
            camera.TargetTexture = texture;
    }
}
