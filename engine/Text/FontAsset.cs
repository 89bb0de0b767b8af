using System.Globalization;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Nightlore.Engine;

/// <summary>One font face, with the faces that replace it for other weights and for characters that it lacks.</summary>
public sealed class FontAsset : EngineObject, IDisposable
{
    public const int BoldWeight = 7;

    private const ushort Unknown = ushort.MaxValue;

    private readonly FontLibrary library;
    private readonly SKTypeface typeface;
    private readonly SKFont font;
    private readonly ushort[]?[] glyphsByCode = new ushort[0x110000 >> 8][];
    private readonly Dictionary<ushort, Rect> glyphBounds = [];
    private readonly FontWeight[] weights = new FontWeight[10];
    private Font? shaper;
    private FaceInfo info;

    internal FontAsset(FontLibrary library, SKTypeface typeface)
    {
        this.library = library;
        this.typeface = typeface;
        font = new SKFont(typeface)
        {
            Subpixel = true,
            LinearMetrics = true,
            Hinting = SKFontHinting.None,
            Edging = SKFontEdging.Antialias,
            BaselineSnap = false,
        };
        FamilyName = typeface.FamilyName;
        Name = $"{FamilyName} - {StyleOf(typeface)}";
        Fallbacks = new(library.Invalidate);
        info = ReadInfo();
    }

    public string Name { get; set; }
    public string FamilyName { get; }
    public bool IsBold => typeface.FontWeight >= 600;
    public bool IsItalic => typeface.FontSlant != SKFontStyleSlant.Upright;

    /// <summary>Searched for characters that this face lacks, before the fallbacks of the library.</summary>
    public FontFallbacks Fallbacks { get; }

    public FaceInfo FaceInfo
    {
        get => info;
        set
        {
            if (info == value)
                return;
            info = value;
            library.Invalidate();
        }
    }

    /// <summary>The faces for each weight, by its hundreds: 4 is regular, 7 is bold.</summary>
    public IReadOnlyList<FontWeight> Weights => weights;

    /// <summary>True if a text may use the face or has looked for a character in it.</summary>
    internal bool IsKnownToTexts => shaper is not null;

    internal float UnitsPerEm => typeface.UnitsPerEm;

    private Font Shaper => shaper ??= MakeShaper();

    public void SetWeight(int weight, FontWeight faces)
    {
        if (weights[weight] == faces)
            return;
        weights[weight] = faces;
        library.Invalidate();
    }

    /// <summary>Sets the bold face of a font that no text uses yet, so that no text is laid out again.</summary>
    internal void LinkBold(FontAsset bold) => weights[BoldWeight] = new(bold);

    public bool Has(int code) => GlyphOf(code) != 0;

    /// <summary>
    /// All characters that neither this face nor its own fallbacks can write, in their order. Those that only say where lines may end need no glyph.
    /// </summary>
    public string FindMissing(string characters)
    {
        var missing = new StringBuilder();
        foreach (var rune in characters.EnumerateRunes())
        {
            if (Rune.GetUnicodeCategory(rune) != UnicodeCategory.Format && !Has(rune.Value) && !Fallbacks.Any(x => x.Has(rune.Value)))
                missing.Append(rune);
        }
        return missing.ToString();
    }

    public void Dispose()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        library.Forget(this);
    }

    public override string ToString() => Name;

    /// <summary>The glyph's number, or 0 when the face lacks the character.</summary>
    internal ushort GlyphOf(int code)
    {
        if ((uint)code >= 0x110000)
            return 0;
        var page = glyphsByCode[code >> 8];
        if (page is null)
        {
            page = new ushort[256];
            Array.Fill(page, Unknown);
            glyphsByCode[code >> 8] = page;
        }
        ref var glyph = ref page[code & 255];
        if (glyph == Unknown)
            glyph = Shaper.TryGetNominalGlyph((uint)code, out var found) ? (ushort)found : (ushort)0;
        return glyph;
    }

    /// <summary>The rect that the glyph's shape covers, in fractions of the font size and relative to its origin.</summary>
    internal Rect BoundsOf(ushort glyph)
    {
        if (glyphBounds.TryGetValue(glyph, out var box))
            return box;

        if (Shaper.TryGetGlyphExtents(glyph, out var extents))
        {
            var unit = 1f / typeface.UnitsPerEm;
            box = new(extents.XBearing * unit, (extents.YBearing + extents.Height) * unit, extents.Width * unit, -extents.Height * unit);
        }
        glyphBounds.Add(glyph, box);
        return box;
    }

    internal float AdvanceOf(ushort glyph) => Shaper.GetHorizontalGlyphAdvance(glyph) / (float)typeface.UnitsPerEm;

    internal void Shape(HarfBuzzSharp.Buffer buffer, Feature[] features) => Shaper.Shape(buffer, features);

    /// <summary>Returns the font with these settings. It is the same object every time, so callers must use it before the next call.</summary>
    internal SKFont At(float size, bool embolden, bool slant)
    {
        font.Size = size;
        font.Embolden = embolden;
        font.SkewX = slant ? -0.2f : 0;
        return font;
    }

    /// <summary>Frees the font but not its typeface, which the font manager shares between all hosts of the process.</summary>
    internal void Release()
    {
        shaper?.Dispose();
        font.Dispose();
    }

    private static string StyleOf(SKTypeface typeface)
    {
        var weight = typeface.FontWeight switch
        {
            <= 150 => "Thin",
            <= 350 => "Light",
            <= 450 => "Regular",
            <= 550 => "Medium",
            <= 650 => "SemiBold",
            <= 750 => "Bold",
            _ => "Black",
        };
        if (typeface.FontSlant == SKFontStyleSlant.Upright)
            return weight;
        return weight == "Regular" ? "Italic" : $"{weight} Italic";
    }

    private Font MakeShaper()
    {
        // The blob owns the stream and closes it when the last face is disposed.
        var stream = typeface.OpenStream(out var index) ?? throw new InvalidOperationException($"The font {Name} can't be read.");
        using var blob = stream.ToHarfBuzzBlob();
        using var face = new Face(blob, index);
        var made = new Font(face);
        made.SetFunctionsOpenType();
        made.SetScale(typeface.UnitsPerEm, typeface.UnitsPerEm);
        // One file may hold all weights of a family, with other widths for each.
        made.SetVariations([.. typeface.VariationDesignPosition.Select(static x => new Variation { Tag = x.Axis, Value = x.Value })]);
        return made;
    }

    private FaceInfo ReadInfo()
    {
        const float size = 100;
        var metrics = At(size, false, false).Metrics;
        return new()
        {
            PointSize = size,
            Scale = 1,
            LineHeight = metrics.Descent - metrics.Ascent + metrics.Leading,
            AscentLine = -metrics.Ascent,
            CapLine = metrics.CapHeight > 0 ? metrics.CapHeight : 0.73f * size,
            MeanLine = metrics.XHeight,
            DescentLine = -metrics.Descent,
            UnderlineOffset = -(metrics.UnderlinePosition ?? 0.125f * size),
            UnderlineThickness = metrics.UnderlineThickness ?? 0.05f * size,
            StrikethroughOffset = -(metrics.StrikeoutPosition ?? -0.325f * size),
            StrikethroughThickness = metrics.StrikeoutThickness ?? 0.05f * size,
            SuperscriptOffset = 0.36f * size,
            SuperscriptSize = 0.6f,
            SubscriptOffset = -0.14f * size,
            SubscriptSize = 0.6f,
            TabWidth = size,
        };
    }
}
