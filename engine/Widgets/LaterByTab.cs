namespace Nightlore.Engine;

/// <summary>
/// Nobody who walks by keys begins here; Tab comes on its way round. It stands above what a screen is for, as tabs and the title's buttons do,
/// or it spends something at once.
/// </summary>
public sealed class LaterByTab : Component;
