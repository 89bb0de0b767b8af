namespace Nightlore.Engine;

/// <summary>Thrown if there is no display to open a window on. The message explains to the player what to do.</summary>
public sealed class NoDisplayException(string reason) : Exception(
    $"There is no display to open a window on ({reason}). Start Nightlore from a desktop session, or add --offscreen to run it without a window.");
