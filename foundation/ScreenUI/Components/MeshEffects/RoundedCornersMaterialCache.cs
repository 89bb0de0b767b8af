/*
 * Keeps one rounded material for each pair of base material and kind of edge, and counts its
 * users. AddMaterial returns the known material or builds one, and adds a user; RemoveMaterial
 * takes one off and drops the entry at zero. Each AddMaterial that returned a material therefore
 * needs one RemoveMaterial with that same material.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Rounded materials, shared by all graphics with the same base material and kind of edge. Each is dropped with its last user.</summary>
public sealed class RoundedCornersMaterialCache(Host host)
{
    private const string ShaderName = "Brindle/UI/RoundedCornersEffect";
    private const string InsideDistance = "BRINDLE_ROUNDED_INSIDE_DISTANCE";

    private readonly List<MaterialEntry> materials = [];
    private Effect? s_Shader;

    public IReadOnlyList<MaterialEntry> Materials => materials;

    public Effect RoundedCornersShader => s_Shader ??= host.Part<EffectLibrary>().Find(Path.GetFileName(ShaderName));

    public Material? AddMaterial(Material? baseMaterial, bool useInsideDistance)
    {
        if (baseMaterial is null)
            return null;
        if (materials.Find(x => x.BaseMaterial == baseMaterial && x.UseInsideDistance == useInsideDistance) is { } known)
        {
            known.RefCount++;
            return known.CustomMaterial;
        }

        var custom = new Material(RoundedCornersShader) { Name = $"Rounded {baseMaterial.Name}, inside:{useInsideDistance}" };
        // Copying happens only when the entry is made, not for later users. The edge setting
        // follows it, so a value of that name in the base material can't win.
        custom.Properties.CopyFrom(baseMaterial.Properties);
        custom.Properties.SetFloat(InsideDistance, useInsideDistance ? 1 : 0);
        materials.Add(new(custom, baseMaterial, useInsideDistance) { RefCount = 1 });
        return custom;
    }

    public void RemoveMaterial(Material? customMaterial)
    {
        // Null and materials no longer listed, for instance after ClearAll, fail the earlier tests
        // and leave all counts alone.
        if (customMaterial is not null && materials.Find(x => x.CustomMaterial == customMaterial) is { } entry && --entry.RefCount == 0)
            materials.Remove(entry);
    }

    public void ClearAll() => materials.Clear();
}

public sealed class MaterialEntry(Material customMaterial, Material baseMaterial, bool useInsideDistance)
{
    public Material CustomMaterial { get; } = customMaterial;
    public Material BaseMaterial { get; } = baseMaterial;
    public bool UseInsideDistance { get; } = useInsideDistance;
    public int RefCount { get; set; }
}
