namespace Nightlore.Engine;

/// <summary>A badge or tag at the edge of a button. The ring of whoever walks by keys lies below it; on a map, around it.</summary>
public sealed class AboveRing : Component;
