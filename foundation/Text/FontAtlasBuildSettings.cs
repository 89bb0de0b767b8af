namespace Brindle;

/// <summary>How a font is made from a typeface, so that it sits well beside the others.</summary>
public sealed record FontAtlasBuildSettings
{
    /// <summary>Takes all measures from the language's main font.</summary>
    public bool MatchMainStaticFontSettings { get; init; }

    /// <summary>Else takes them from the language's further font at this place; -1 from none.</summary>
    public int MatchOtherStaticFontSettings { get; init; } = -1;

    /// <summary>Size beside a font of scale 1.</summary>
    public float Scale { get; init; } = 0.8093f;
}
