/*
 * Covers a part of the characters' picture with a pixelated copy of the same part. The controller
 * switches the mosaic's object on and off and passes anchors, position, size and pivot on to its
 * rectangle. The component reads that rectangle at each late update and cuts the matching area out
 * of the characters' render texture. The setters don't touch the image, so a new place shows only
 * once a late update has run.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets scripts lay a mosaic over a part of the characters.</summary>
public sealed class MosaicCensorController : Component
{
    [Authored] private MosaicCensorComponent? mosaic;

    /// <summary>
    /// The ?. in the methods below tests the bare reference, while != may be defined by the type.
    /// What != takes for null is therefore turned into a real null here, and the calls do nothing.
    /// </summary>
    public MosaicCensorComponent? Mosaic => mosaic != null ? mosaic : null;

    public void ShowMosaic() => Mosaic?.SceneObject.SetActive(true);

    public void ClearMosaic() => Mosaic?.SceneObject.SetActive(false);

    public void SetMinAnchor(float x, float y) => Mosaic?.SceneObject.Rect.AnchorMin = new(x, y);

    public void SetMaxAnchor(float x, float y) => Mosaic?.SceneObject.Rect.AnchorMax = new(x, y);

    public void SetPosition(float x, float y) => Mosaic?.SceneObject.Rect.AnchoredPosition = new(x, y);

    public void SetSize(float x, float y) => Mosaic?.SceneObject.Rect.SizeDelta = new(x, y);

    public void SetPivot(float x, float y) => Mosaic?.SceneObject.Rect.Pivot = new(x, y);

    protected override void OnCreated() => ClearMosaic();
}

/// <summary>Shows in coarse squares just that part of the characters' picture that is under it.</summary>
[Requires(typeof(RawImage))]
public sealed class MosaicCensorComponent : Component
{
    /// <summary>
    /// A screen narrower or lower than this keeps its last UV rectangle, as dividing by its size
    /// would give huge or infinite values.
    /// </summary>
    private const float LeastSize = 0.001f;
    private const string Pixelate = "Pixelate";

    [Authored] private RuntimeRenderTextureRawImageController? tachieRenderTexture;

    protected override void OnCreated()
    {
        var effects = Host.Part<EffectLibrary>();
        if (effects.Has(Pixelate))
            GetComponent<RawImage>()!.Material = effects.Make(Pixelate);
    }

    protected override void OnLateUpdate()
    {
        if (tachieRenderTexture == null)
            return;
        var image = GetComponent<RawImage>()!;
        // Set anew at each late update, so that a render texture which was replaced meanwhile is
        // picked up.
        image.Texture = tachieRenderTexture!.RenderTexture;
        var screen = tachieRenderTexture.SceneObject.Rect;
        if (screen.Width < LeastSize || screen.Height < LeastSize)
            return;

        Span<Vector3> corners = stackalloc Vector3[4];
        SceneObject.Rect.GetWorldCorners(corners);
        // Started inside out, so that the first corner replaces both ends.
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var corner in corners)
        {
            var local = screen.InverseTransformPoint(corner);
            (min, max) = (Vector2.Min(min, new(local.X, local.Y)), Vector2.Max(max, new(local.X, local.Y)));
        }
        // A screen of 1920 by 1080 around its middle starts at (-960, -540). A mosaic from (0, 0)
        // to (192, 108) then gets UVs from 0.5 to 0.6 both ways.
        image.UvRect = Rect.FromMinMax((min - screen.Rect.Min) / screen.Size, (max - screen.Rect.Min) / screen.Size);
    }
}
