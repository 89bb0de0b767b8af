namespace Nightlore.Engine;

/// <summary>
/// Marks what the keyboard never selects first, but Tab reaches later: buttons above the main content of a screen, such as tabs and those in the title,
/// and buttons that spend something at once.
/// </summary>
public sealed class LaterByTab : Component;
