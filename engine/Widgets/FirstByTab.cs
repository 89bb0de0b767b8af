namespace Nightlore.Engine;

/// <summary>Where Tab begins: what a player who comes to this screen most likely wants to press.</summary>
public sealed class FirstByTab : Component;
