namespace Nightlore.Engine;

/// <summary>It stands above what a screen is for, as tabs and the title's buttons do: Tab begins below, and comes here on its way round.</summary>
public sealed class LaterByTab : Component;
