/*
 * Passes a script's wishes on to the mosaic's object: whether it is active, and how its rectangle
 * lies. Without a mosaic the calls do nothing.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets scripts lay a mosaic over a part of the characters.</summary>
public sealed class MosaicCensorController : Component
{
    [Authored] private MosaicCensorComponent? mosaic;

    public MosaicCensorComponent? Mosaic => mosaic != null ? mosaic : null;

    public void ShowMosaic() => Mosaic?.SceneObject.SetActive(true);

    public void ClearMosaic() => Mosaic?.SceneObject.SetActive(false);

    public void SetMinAnchor(float x, float y) => Mosaic?.SceneObject.Rect.AnchorMin = new(x, y);

    public void SetMaxAnchor(float x, float y) => Mosaic?.SceneObject.Rect.AnchorMax = new(x, y);

    public void SetPosition(float x, float y) => Mosaic?.SceneObject.Rect.AnchoredPosition = new(x, y);

    public void SetSize(float x, float y) => Mosaic?.SceneObject.Rect.SizeDelta = new(x, y);

    public void SetPivot(float x, float y) => Mosaic?.SceneObject.Rect.Pivot = new(x, y);

    /// <summary>
    /// Hidden from the start, so nothing is covered until ShowMosaic is called.
    /// </summary>
    protected override void OnCreated() => ClearMosaic();
}
