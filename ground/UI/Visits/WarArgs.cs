namespace Nightlore;

/// <summary>Which war a screen shows: a shard's number, or "cluster-league-number".</summary>
public sealed record WarArgs(string? Instance)
{
    /// <summary>Where to look first, as "Table/Entry".</summary>
    public string? Castle { get; init; }
}

/// <summary>A map that can show the way to a castle.</summary>
public interface ICastleMap
{
    /// <param name="key">The castle's name, as "Table/Entry".</param>
    void ShowCastle(string? key);
}
