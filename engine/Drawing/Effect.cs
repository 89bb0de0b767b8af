using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// A shader: a small program that colours every pixel, written in SkSL. `half4 main(float2 at)` gets places from (0, 0), the lower left corner,
/// to (1, 1), and returns a premultiplied colour. A property's default is written in a comment behind it: `uniform float _Speed; // = 0.5`.
/// The engine sets these properties where they are declared: `_BaseMap`, the texture that is drawn; `_BaseColor`, the tint;
/// `_Time`, the game's seconds; `_Size`, the drawn rect in units.
/// </summary>
public sealed partial class Effect : IDisposable
{
    private const int MaxShaders = 64;

    private static readonly SKShader white = SKShader.CreateColor(SKColors.White);

    private static ulong lastId;

    private readonly ulong id = Interlocked.Increment(ref lastId);
    private readonly SKRuntimeEffect program;
    private readonly SKRuntimeEffectUniforms uniforms;
    private readonly SKRuntimeEffectChildren children;
    private readonly Property[] properties;
    private readonly Dictionary<ShaderKey, SKShader> shaders = [];

    /// <exception cref="FormatException">The program has a mistake; the message contains its place.</exception>
    public Effect(string name, string source)
    {
        Name = name;
        program = SKRuntimeEffect.CreateShader(source, out var mistakes)
            ?? throw new FormatException($"The effect '{name}' can't be used: {mistakes?.Trim()}");
        uniforms = new(program);
        children = new(program);
        properties = [.. Declaration().Matches(source).Select(Read)];
    }

    public string Name { get; }

    public IEnumerable<string> Properties => properties.Select(property => property.Name);

    public bool HasTint => Has("_BaseColor");

    public void Dispose()
    {
        ClearShaders();
        children.Dispose();
        uniforms.Dispose();
        program.Dispose();
    }

    /// <summary>
    /// Returns the shader for one drawing, which stays the same as long as no value changes. If it is transient, the caller must dispose it:
    /// if it were kept, it would hold the picture of a render texture, which would then be copied before the next drawing on that texture.
    /// </summary>
    internal SKShader Shader(Material material, PropertyBlock? overrides, Texture? texture, Color tint, Vector2 size, out bool isTransient)
    {
        isTransient = Has("_Time") || ReadsRenderTexture(material, overrides, texture);
        var time = Has("_Time") ? Now : 0;
        var key = new ShaderKey(
            material, material.Properties.Version, overrides, overrides?.Version ?? 0, HashOfTextures(material, overrides, texture),
            HasTint ? tint : Color.White, Has("_Size") ? size : default, time);
        if (!isTransient && shaders.TryGetValue(key, out var shader))
            return shader;

        foreach (var property in properties)
        {
            if (property.IsTexture)
                children[property.Name] = new SKRuntimeEffectChild(Find(property.Name, material, overrides, texture)?.UnitShader() ?? white);
            else
                Write(property, ValueOf(property, material, overrides, tint, size, time));
        }

        if (isTransient)
            return program.ToShader(uniforms, children);
        if (shaders.Count >= MaxShaders)
            ClearShaders();
        return shaders[key] = program.ToShader(uniforms, children);
    }

    /// <summary>Records in the trace everything that <see cref="Shader"/> depends on.</summary>
    internal void Trace(PaintTrace trace, Material material, PropertyBlock? overrides, Texture? texture, Color tint)
    {
        trace.With(id).With(HashOfTextures(material, overrides, texture)).With(tint);
        foreach (var property in properties)
        {
            if (property is { IsTexture: false, Name: not ("_BaseColor" or "_Size") })
                trace.With(ValueOf(property, material, overrides, tint, default, Now));
            else if (property.Name == "_BaseColor")
                trace.With(ValueOf(property, material, overrides, Color.White, default, 0));
        }
    }

    private static float Now => (float)(Host.CurrentOrNull?.Time.Seconds ?? 0);

    private static Texture? Find(string name, Material material, PropertyBlock? overrides, Texture? texture) =>
        overrides?.GetTexture(name) ?? material.Properties.GetTexture(name) ?? (name == "_BaseMap" ? texture : null);

    private bool ReadsRenderTexture(Material material, PropertyBlock? overrides, Texture? texture)
    {
        foreach (var property in properties)
        {
            if (property.IsTexture && Find(property.Name, material, overrides, texture) is RenderTexture)
                return true;
        }
        return false;
    }

    /// <summary>
    /// Returns one hash for all pictures that the effect reads. Needed because a video's texture changes its picture without being set again.
    /// </summary>
    private ulong HashOfTextures(Material material, PropertyBlock? overrides, Texture? texture)
    {
        var sum = 0ul;
        foreach (var property in properties)
        {
            if (property.IsTexture)
                sum = sum * 0x9E3779B97F4A7C15 + (Find(property.Name, material, overrides, texture)?.Image?.UniqueId ?? 0) + 1;
        }
        return sum;
    }

    private static Vector4 ValueOf(Property property, Material material, PropertyBlock? overrides, Color tint, Vector2 size, float time)
    {
        if (overrides is not null && overrides.TryGet(property.Name, out var value) || material.Properties.TryGet(property.Name, out value))
            return property.Name == "_BaseColor" ? value * new Vector4(tint.R, tint.G, tint.B, tint.A) : value;
        return property.Name switch
        {
            "_BaseColor" => new(tint.R, tint.G, tint.B, tint.A),
            "_Size" => new(size, 0, 0),
            "_Time" => new(time, 0, 0, 0),
            _ => property.Default,
        };
    }

    private void Write(Property property, Vector4 value) =>
        uniforms[property.Name] = property.Length == 1 ? value.X : MemoryMarshal.CreateReadOnlySpan(ref value.X, property.Length);

    private bool Has(string name)
    {
        foreach (var property in properties)
        {
            if (property.Name == name)
                return true;
        }
        return false;
    }

    private void ClearShaders()
    {
        foreach (var shader in shaders.Values)
            shader.Dispose();
        shaders.Clear();
    }

    private static Property Read(Match declaration)
    {
        var type = declaration.Groups["type"].Value;
        var length = char.IsDigit(type[^1]) ? type[^1] - '0' : 1;
        var numbers = new float[4];
        var given = declaration.Groups["default"].Value.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        for (var i = 0; i < Math.Min(given.Length, 4); i++)
            numbers[i] = float.Parse(given[i], CultureInfo.InvariantCulture);
        return new(declaration.Groups["name"].Value, type == "shader", length, new(numbers));
    }

    [GeneratedRegex(@"^[ \t]*(layout\s*\(\s*color\s*\)\s*)?uniform\s+(?<type>shader|float[234]?|half[234]?)\s+(?<name>\w+)\s*;([ \t]*//[ \t]*=(?<default>[-\d., \t]+))?", RegexOptions.Multiline)]
    private static partial Regex Declaration();

    private readonly record struct Property(string Name, bool IsTexture, int Length, Vector4 Default);

    private readonly record struct ShaderKey(
        Material Material, int MaterialVersion, PropertyBlock? Overrides, int OverridesVersion, ulong TextureHash, Color Tint, Vector2 Size, float Time);
}
