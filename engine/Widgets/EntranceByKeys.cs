namespace Nightlore.Engine;

/// <summary>A list of ways on that cost nothing and decide nothing: whoever opens its screen by keys stands at the first one at once.</summary>
public sealed class EntranceByKeys : Component;
