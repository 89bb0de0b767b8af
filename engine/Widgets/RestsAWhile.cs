namespace Nightlore.Engine;

/// <summary>On a button, or on something in it that is there only meanwhile: it can be pressed again in a moment, and the ring of the keys waits on it.</summary>
public sealed class RestsAWhile : Component;
