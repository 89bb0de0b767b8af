/*
 * Keeps an image in step with the stage assigned to it. Setting the stage copies its texture to
 * the image at once, while the camera's viewport is read again on each update. The stage's
 * OnWillRelease event leads to Forget, which takes the texture off the image before it is
 * disposed.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows a stage in an image of the user interface.</summary>
public sealed class RuntimeRenderTextureRawImageController : Component
{
    [Authored] private RawImage m_Graphic = null!;
    [Authored] private bool m_ShouldHideGraphicWhenNull = true;
    [Authored] private bool m_UpdateUVRect = true;
    [Authored] private bool m_MatchRTAspect = true;
    private RuntimeRenderTextureData? stage;

    public RawImage Graphic { get => m_Graphic; set => m_Graphic = value; }
    public bool ShouldHideGraphicWhenNull { get => m_ShouldHideGraphicWhenNull; set => m_ShouldHideGraphicWhenNull = value; }
    public bool UpdateUVRect { get => m_UpdateUVRect; set => m_UpdateUVRect = value; }
    public bool MatchRTAspect { get => m_MatchRTAspect; set => m_MatchRTAspect = value; }

    public RuntimeRenderTextureData? RuntimeRenderTextureData
    {
        get => stage;
        set
        {
            // Unsubscribing first keeps a later release of the old stage from clearing the new
            // one, and leaves a single subscription if the same stage is set again.
            if (stage is not null)
                stage.OnWillRelease -= Forget;
            stage = value;
            UpdateGraphic();
            if (stage is not null)
                stage.OnWillRelease += Forget;
        }
    }

    public RenderTexture? RenderTexture => stage?.AttachedRenderTexture;

    public void SetRenderTextureTo(Camera camera) => camera.TargetTexture = RenderTexture;

    protected override void OnStarted()
    {
        UpdateGraphic();
        UpdatePart();
    }

    protected override void OnUpdate() => UpdatePart();

    protected override void OnDestroyed()
    {
        // Without this, the stage would keep a reference to the destroyed component and call
        // Forget on it.
        if (stage is not null)
            stage.OnWillRelease -= Forget;
        stage = null;
    }

    /// <summary>Removes the texture from the image, because a released texture must not be drawn.</summary>
    private void Forget()
    {
        // The stage still has its texture while OnWillRelease runs, so this must be null before
        // UpdateGraphic reads RenderTexture.
        stage = null;
        UpdateGraphic();
    }

    private void UpdateGraphic()
    {
        if (m_Graphic == null)
            return;
        m_Graphic.Texture = RenderTexture;
        if (m_ShouldHideGraphicWhenNull)
            m_Graphic.Enabled = RenderTexture is not null;
        if (m_MatchRTAspect && RenderTexture is { } texture && GetComponent<AspectFitter>() is { } fitter)
            fitter.Ratio = texture.Width / texture.Height;
    }

    /// <summary>Limits the image to the part of the texture that the stage's camera draws to.</summary>
    private void UpdatePart()
    {
        // Without a stage or a live base camera, the whole texture is shown.
        if (m_UpdateUVRect && m_Graphic != null)
            m_Graphic.UvRect = stage?.BaseCamera is { IsDestroyed: false } camera ? camera.Viewport : new(0, 0, 1, 1);
    }
}
