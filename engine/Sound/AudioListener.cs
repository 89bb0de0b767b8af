namespace Nightlore.Engine;

/// <summary>Marks the object at which sound is heard. Its place doesn't matter, because sounds don't depend on distance or direction.</summary>
public sealed class AudioListener : Component;
