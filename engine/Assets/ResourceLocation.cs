namespace Nightlore.Engine;

/// <summary>One asset that can be loaded: its address, its type, and the file that contains it.</summary>
public sealed record ResourceLocation(string PrimaryKey, Type AssetType, string File, string Part);
