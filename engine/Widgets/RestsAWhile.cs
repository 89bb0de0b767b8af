namespace Nightlore.Engine;

/// <summary>
/// Marks a button that can't be pressed for a moment, or an object in it that is only active meanwhile. The keyboard's selection stays on the button.
/// </summary>
public sealed class RestsAWhile : Component;
