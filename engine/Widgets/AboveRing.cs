namespace Nightlore.Engine;

/// <summary>Marks a badge or tag at the edge of a button. The ring around the button selected by keyboard is drawn below it, or on a map around it.</summary>
public sealed class AboveRing : Component;
