namespace Nightlore.Engine;

/// <summary>The faces that are used for one weight of a font.</summary>
public readonly record struct FontWeight(FontAsset? Regular, FontAsset? Italic = null);
