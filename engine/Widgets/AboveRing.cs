namespace Nightlore.Engine;

/// <summary>A badge or tag at the edge of a button. The keyboard's ring is drawn below it; on a map, around it.</summary>
public sealed class AboveRing : Component;
