namespace Brindle;

/// <summary>How a font is made from a font file, so that it matches the other fonts.</summary>
public sealed record FontAtlasBuildSettings
{
    /// <summary>If true, all measures come from the language's main font.</summary>
    public bool MatchMainStaticFontSettings { get; init; }

    /// <summary>Otherwise, the index of the language's further font that provides the measures; -1 for none.</summary>
    public int MatchOtherStaticFontSettings { get; init; } = -1;

    /// <summary>The size relative to a font of scale 1.</summary>
    public float Scale { get; init; } = 0.8093f;
}
