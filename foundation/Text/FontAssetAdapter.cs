using Nightlore.Engine;

namespace Brindle;

/// <summary>A font of the fallback chain, with everything that must be released along with it.</summary>
public sealed class FontAssetAdapter(FontAsset asset)
{
    private FontAssetAdapter? bold;

    public FontAsset Asset { get; } = asset;
    public Locale? Locale { get; init; }

    /// <summary>Set only for fonts that are installed on this machine.</summary>
    public FontName FontName { get; init; }

    /// <summary>The load of the font, or of the font file from which it was made.</summary>
    public AssetHandle OperationHandle { get; set; }

    /// <summary>True when the font was made here, so that it must be disposed with this object.</summary>
    public bool IsInstantiated { get; init; }

    public FontAsset? BoldAsset => Asset.Weights[FontAsset.BoldWeight].Regular;

    public FontAssetAdapter? BoldFontAdapter
    {
        get => bold;
        set
        {
            bold = value;
            Asset.SetWeight(FontAsset.BoldWeight, new(value?.Asset));
            value?.Asset.SetWeight(FontAsset.BoldWeight, new(value.Asset));
        }
    }

    /// <summary>Makes a font from a font file. Its measures follow the language's other fonts if the settings demand it.</summary>
    public static FontAssetAdapter CreateDynamicAssetWithTypeface(
        FontFile typeface, AssetHandle load, FontFallback record, TextFontFallbackHandler handler, Locale locale, bool isBold)
    {
        var settings = record.FontAtlasBuildSettings;
        var model = settings.MatchMainStaticFontSettings ? handler.StaticReference
            : settings.MatchOtherStaticFontSettings >= 0 ? handler.StaticFallbacks.ElementAtOrDefault(settings.MatchOtherStaticFontSettings)
            : null;
        var font = Host.Current.Part<FontLibrary>().Create(typeface);
        font.Name = $"{typeface.FontNames[0]}(Dynamic)";
        font.FaceInfo = (isBold ? model?.BoldAsset : model?.Asset)?.FaceInfo ?? font.FaceInfo with { Scale = settings.Scale };
        return new(font) { Locale = locale, OperationHandle = load, IsInstantiated = true };
    }

    /// <summary>Returns null when no such font is installed.</summary>
    public static FontAssetAdapter? CreateSystemFont(FontName name, FontAtlasBuildSettings settings, Locale? locale)
    {
        if (!FontName.IsValid(name) || Host.Current.Part<FontLibrary>().CreateInstalled(name.Name!, name.Style!) is not { } font)
            return null;
        font.Name = $"{name} (System Font Fallback)";
        font.FaceInfo = font.FaceInfo with { Scale = settings.Scale };
        return new(font) { Locale = locale, FontName = name, IsInstantiated = true };
    }

    public void Destroy()
    {
        bold?.Destroy();
        bold = null;
        if (IsInstantiated)
            Asset.Dispose();
        Host.Current.Part<AssetLibrary>().Release(OperationHandle);
        OperationHandle = default;
    }

    public override string ToString() => Asset.Name;
}
