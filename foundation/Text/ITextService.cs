using Nightlore.Engine;

namespace Brindle;

/// <summary>Decides which fonts are used for characters that a text's own font lacks. Labels find these fonts by themselves.</summary>
public interface ITextService
{
    bool Initialized { get; }

    /// <summary>One line per installed font: "Family - Style".</summary>
    IEnumerable<string> SystemFontNames { get; }

    /// <summary>The default font when the game started.</summary>
    FontAsset OriginalDefaultFontAsset { get; }
    TextFontFallbackHandler? FontFallbackHandler { get; }
    event Action? OnFallbacksChanged;

    /// <summary>Adds the fonts of the current language to the caller's list.</summary>
    void AddFontsToFallbacksList(IList<FontAsset> list);
}
