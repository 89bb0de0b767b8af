namespace Nightlore.Engine;

/// <summary>A list whose entries cost and decide nothing: when its screen is opened by keyboard, the first entry is selected at once.</summary>
public sealed class EntranceByKeys : Component;
