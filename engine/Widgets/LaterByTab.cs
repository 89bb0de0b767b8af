namespace Nightlore.Engine;

/// <summary>
/// The keyboard never begins here; Tab reaches it on its way round. It stands above what a screen is for, as tabs and the title's buttons do,
/// or it spends something at once.
/// </summary>
public sealed class LaterByTab : Component;
