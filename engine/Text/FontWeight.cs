namespace Nightlore.Engine;

/// <summary>The faces that stand for one weight of a font.</summary>
public readonly record struct FontWeight(FontAsset? Regular, FontAsset? Italic = null);
