namespace Brindle.Battle;

/// <summary>Neither side can beat the other: the battle has taken more steps than any that ends.</summary>
public sealed class StuckBattleException(string message) : InvalidOperationException(message);
