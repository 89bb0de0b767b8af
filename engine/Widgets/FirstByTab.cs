namespace Nightlore.Engine;

/// <summary>Marks what Tab selects first on a screen: what players most likely want to press there.</summary>
public sealed class FirstByTab : Component;
