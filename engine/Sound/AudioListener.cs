namespace Nightlore.Engine;

/// <summary>Marks the object that hears. All sound is flat, so its place doesn't matter.</summary>
public sealed class AudioListener : Component;
