/*
 * Keeps a player's active raid, if there is one, and the wins so far.
 */
namespace Duskmere;

public sealed class RaidUserDataClient
{
    public string? ActiveName { get; set; }
    public string? ActiveID { get; set; }

    /// <summary>By raid.</summary>
    public Dictionary<string, int>? Wins { get; set; }
}
