namespace Nightlore.Engine;

/// <summary>
/// Marks a list whose entries can be pressed without cost or consequence: when its screen is opened by keyboard, the first entry is selected at once.
/// </summary>
public sealed class EntranceByKeys : Component;
