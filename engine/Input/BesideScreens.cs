namespace Nightlore.Engine;

/// <summary>On bars that stay while screens come and go: who walks by keys begins on the screen, and comes here last.</summary>
public sealed class BesideScreens : Component;
