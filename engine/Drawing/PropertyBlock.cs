/*
 * Keeps numbers and textures in separate dictionaries, so one name can be in both, and counts
 * changes in Version, which can be compared instead of the values.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Values for an effect's properties, by name. Those in a renderer's own block take precedence over its material's.</summary>
public sealed class PropertyBlock
{
    private readonly Dictionary<string, Vector4> numbers = [];
    private readonly Dictionary<string, Texture> textures = [];

    /// <summary>Grows with every change of a value.</summary>
    internal int Version { get; private set; }

    public bool IsEmpty => numbers.Count == 0 && textures.Count == 0;

    public void SetFloat(string name, float value) => SetVector(name, new Vector4(value, 0, 0, 0));

    public void SetVector(string name, Vector4 value)
    {
        // An equal value leaves Version as it is; NaN equals nothing, so setting it again counts
        // as a change.
        if (numbers.TryGetValue(name, out var former) && former == value)
            return;
        numbers[name] = value;
        Version++;
    }

    public void SetVector(string name, Vector2 value) => SetVector(name, new Vector4(value, 0, 0));

    public void SetTexture(string name, Texture value)
    {
        if (textures.TryGetValue(name, out var former) && former == value)
            return;
        textures[name] = value;
        Version++;
    }

    public Texture? GetTexture(string name) => textures.GetValueOrDefault(name);

    public void Clear()
    {
        numbers.Clear();
        textures.Clear();
        // Grows even if the block was empty already.
        Version++;
    }

    /// <summary>
    /// Merges: names that the other block lacks keep their values here, and Version grows once per
    /// value that differs.
    /// </summary>
    public void CopyFrom(PropertyBlock other)
    {
        foreach (var (name, value) in other.numbers)
            SetVector(name, value);
        foreach (var (name, value) in other.textures)
            SetTexture(name, value);
    }

    /// <summary>
    /// Finds numbers only: after SetFloat with 2, the value is (2, 0, 0, 0).
    /// </summary>
    internal bool TryGet(string name, out Vector4 value) => numbers.TryGetValue(name, out value);
}
