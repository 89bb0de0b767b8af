/*
 * Extends the common war data with a summary of each platoon.
 */
namespace Duskmere;

public sealed class WarCachedDataClient : WarCachedDataCommon
{
    /// <summary>By platoon key.</summary>
    public Dictionary<string, WarPlatoonClientSummary>? Platoons { get; set; }
}
