/*
 * Rounds a graphic in two ways: by a shared material whose shader properties ModifyMesh fills, and
 * by TryDraw, which paints the shape with a Painter. Both take their radii from CornersIn, so the
 * same limit holds. Materials come from RoundedCornersMaterialCache by reference count:
 * GetModifiedMaterial takes a reference, and GiveBack returns it once the effect is inactive.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Rounds the corners of the graphic on its object. A radius is at most half of the shorter side.</summary>
public class RoundedCornersEffect : MeshEffect, IMaterialModifier, IShapeModifier
{
    [Authored] private float m_RadiusLeftBottom = 16;
    [Authored] private float m_RadiusLeftTop = 16;
    [Authored] private float m_RadiusRightBottom = 16;
    [Authored] private float m_RadiusRightTop = 16;
    private Material? customRoundedMaterial;

    public PropertyBlock Properties { get; } = new();

    public virtual bool UseInsideDistance => false;

    private RoundedCornersMaterialCache Cache => Host.Part<RoundedCornersMaterialCache>();

    /// <summary>Returns the shared rounded material. However often this is called, the effect counts as one user of that material.</summary>
    public virtual Material? GetModifiedMaterial(Material? baseMaterial)
    {
        if (!IsActiveAndEnabled)
        {
            GiveBack();
            return baseMaterial;
        }

        // The new reference is taken before the old one is returned. For a sole user the count
        // goes 1, 2, 1; the other order would drop the entry and build a new material on each
        // call.
        var material = Cache.AddMaterial(baseMaterial, UseInsideDistance);
        Cache.RemoveMaterial(customRoundedMaterial);
        return customRoundedMaterial = material;
    }

    public virtual bool TryDraw(Painter painter, Rect rect, Sprite? sprite, Color color)
    {
        if (sprite is null)
        {
            painter.FillRounded(rect, CornersIn(rect), color);
            return true;
        }
        painter.Save();
        painter.ClipRounded(rect, CornersIn(rect));
        painter.DrawSprite(sprite, rect, color);
        painter.Restore();
        return true;
    }

    public void SetMaterialDirtySafe() => SetVerticesDirtySafe();

    private protected Corners CornersIn(Rect rect)
    {
        // A 100 by 20 rect allows 10, so an authored radius of 16 becomes 10.
        var most = Math.Min(rect.Width, rect.Height) * 0.5f;
        return new(Math.Min(m_RadiusLeftTop, most), Math.Min(m_RadiusRightTop, most), Math.Min(m_RadiusRightBottom, most), Math.Min(m_RadiusLeftBottom, most));
    }

    protected override void ModifyMesh(Mesh mesh)
    {
        var box = mesh.Bounds;
        var corners = CornersIn(box);
        // Starting at the first coordinate instead of zero gives the true bounds: places from
        // (0.25, 0.5) to (0.5, 0.75) make _Part (0.25, 0.5, 0.25, 0.25).
        var (from, to) = (mesh.TextureCoordinates[0], mesh.TextureCoordinates[0]);
        foreach (var place in mesh.TextureCoordinates)
            (from, to) = (Vector2.Min(from, place), Vector2.Max(to, place));
        Properties.SetVector("_Part", new Vector4(from, to.X - from.X, to.Y - from.Y));
        Properties.SetVector("_Box", box.Size);
        // The left corners come first here, bottom before top, unlike the order in CornersIn.
        Properties.SetVector("_Radii", new Vector4(corners.BottomLeft, corners.TopLeft, corners.BottomRight, corners.TopRight));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GiveBack();
    }

    private void GiveBack()
    {
        Cache.RemoveMaterial(customRoundedMaterial);
        // Forgetting the material keeps a second call from returning the same reference twice.
        customRoundedMaterial = null;
    }
}
