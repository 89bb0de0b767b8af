using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Rounds the corners of the graphic on its object. A radius never passes half of the shorter side.</summary>
public class RoundedCornersEffect : MeshEffect, IMaterialModifier
{
    [Authored] private float m_RadiusLeftBottom = 16;
    [Authored] private float m_RadiusLeftTop = 16;
    [Authored] private float m_RadiusRightBottom = 16;
    [Authored] private float m_RadiusRightTop = 16;
    private Material? customRoundedMaterial;

    public PropertyBlock Properties { get; } = new();

    public virtual bool UseInsideDistance => false;

    private RoundedCornersMaterialCache Cache => Host.Part<RoundedCornersMaterialCache>();

    /// <summary>Holds exactly one count of the shared material, however often it is asked.</summary>
    public virtual Material? GetModifiedMaterial(Material? baseMaterial)
    {
        if (!IsActiveAndEnabled)
        {
            GiveBack();
            return baseMaterial;
        }

        var material = Cache.AddMaterial(baseMaterial, UseInsideDistance);
        Cache.RemoveMaterial(customRoundedMaterial);
        return customRoundedMaterial = material;
    }

    public void SetMaterialDirtySafe() => SetVerticesDirtySafe();

    protected override void ModifyMesh(Mesh mesh)
    {
        var box = mesh.Bounds;
        var most = Math.Min(box.Width, box.Height) * 0.5f;
        var (from, to) = (mesh.TexturePlaces[0], mesh.TexturePlaces[0]);
        foreach (var place in mesh.TexturePlaces)
            (from, to) = (Vector2.Min(from, place), Vector2.Max(to, place));
        Properties.SetVector("_Part", new Vector4(from, to.X - from.X, to.Y - from.Y));
        Properties.SetVector("_Box", box.Size);
        Properties.SetVector("_Radii", Vector4.Min(new(m_RadiusLeftBottom, m_RadiusLeftTop, m_RadiusRightBottom, m_RadiusRightTop), new(most)));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GiveBack();
    }

    private void GiveBack()
    {
        Cache.RemoveMaterial(customRoundedMaterial);
        customRoundedMaterial = null;
    }
}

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

    protected override void ModifyMesh(Mesh mesh)
    {
        base.ModifyMesh(mesh);
        var rect = SceneObject.Rect.Size;
        Properties.SetFloat("_Width", Math.Min(m_Width, Math.Min(rect.X, rect.Y) * 0.5f));
    }
}
