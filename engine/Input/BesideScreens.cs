namespace Nightlore.Engine;

/// <summary>Marks bars that stay while screens change. The keyboard begins on the screen and reaches these bars last.</summary>
public sealed class BesideScreens : Component;
