namespace Nightlore;

/// <summary>Which war a screen shows: a shard's number, or "cluster-league-number".</summary>
public sealed record WarArgs(string? Instance);
