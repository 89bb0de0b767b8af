using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>A house of the academy: its colours, crest, uniform and people.</summary>
public sealed record House
{
    public string Name { get; init; } = "";
    public string Motto { get; init; } = "";
    /// <summary>The colour of the house in name tags, arches and crests.</summary>
    public string Colour { get; init; } = "#8ce8f2";
    public string Cloth { get; init; } = "#2b4a6b";
    public string Metal { get; init; } = "#e6cfa0";
    public string Crest { get; init; } = "star";
    public string Outfit { get; init; } = "blazer";
    public Character[] People { get; init; } = [];

    public SKColor Backdrop => Shade.Mix(Shade.Of(Colour), Shade.Of(Cloth), .45);
}
