/*
 * Shows, in its own RawImage, the piece of the characters' render texture that lies under it,
 * pixelated if the effect library has that effect. Each late update takes the current texture and
 * works out the UV rectangle again from the corners of both rectangles, so the piece follows when
 * either of them moves.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows in coarse squares just that part of the characters' picture that is under it.</summary>
[Requires(typeof(RawImage))]
public sealed class MosaicCensorComponent : Component
{
    private const float LeastSize = 0.001f;
    private const string Pixelate = "Pixelate";

    [Authored] private RuntimeRenderTextureRawImageController? tachieRenderTexture;

    protected override void OnCreated()
    {
        // Without the effect the image keeps the material it has.
        var effects = Host.Part<EffectLibrary>();
        if (effects.Has(Pixelate))
            GetComponent<RawImage>()!.Material = effects.Make(Pixelate);
    }

    protected override void OnLateUpdate()
    {
        if (tachieRenderTexture == null)
            return;
        var image = GetComponent<RawImage>()!;
        image.Texture = tachieRenderTexture!.RenderTexture;
        var screen = tachieRenderTexture.SceneObject.Rect;
        if (screen.Width < LeastSize || screen.Height < LeastSize)
            return;

        Span<Vector3> corners = stackalloc Vector3[4];
        SceneObject.Rect.GetWorldCorners(corners);
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var corner in corners)
        {
            // In the screen's own space its scale and turn drop out. A mosaic turned against the
            // screen gets the upright box around its four corners.
            var local = screen.InverseTransformPoint(corner);
            (min, max) = (Vector2.Min(min, new(local.X, local.Y)), Vector2.Max(max, new(local.X, local.Y)));
        }
        image.UvRect = Rect.FromMinMax((min - screen.Rect.Min) / screen.Size, (max - screen.Rect.Min) / screen.Size);
    }
}
