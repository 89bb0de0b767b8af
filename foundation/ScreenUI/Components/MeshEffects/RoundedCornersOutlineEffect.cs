/*
 * Turns the rounded shape into a border by adding a width to the base class's work. ModifyMesh
 * hands it to the shader as _Width and TryDraw to the painter, both through ShownWidth.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Leaves only a band along the inside of the rounded edge.</summary>
public sealed class RoundedCornersOutlineEffect : RoundedCornersEffect
{
    [Authored] private float m_Width = 16;

    public float Width
    {
        get => m_Width;
        set
        {
            m_Width = Math.Max(value, 0);
            SetVerticesDirtySafe();
        }
    }

    public override bool UseInsideDistance => true;

    /// <summary>
    /// A 100 by 20 object gets a band of 10 at most, though m_Width keeps its larger value.
    /// </summary>
    private float ShownWidth => Math.Min(m_Width, Math.Min(SceneObject.Rect.Width, SceneObject.Rect.Height) * 0.5f);

    public override bool TryDraw(Painter painter, Rect rect, Sprite? sprite, Color color)
    {
        if (sprite is not null)
            return false;
        painter.DrawBorder(rect, CornersIn(rect), ShownWidth, color);
        return true;
    }

    protected override void ModifyMesh(Mesh mesh)
    {
        base.ModifyMesh(mesh);
        Properties.SetFloat("_Width", ShownWidth);
    }
}
