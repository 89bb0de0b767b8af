/*
 * Groups limited missions on a page with a start, a stop and bounds on the account's age. The page
 * holds only definitions; what a player has counted and claimed is in MissionsClient, by page.
 */
namespace Duskmere;

/// <summary>Missions that are open for a limited time.</summary>
public sealed class LimitedMissionPageClient
{
    public string Name { get; set; } = null!;
    public string LocalizeNameKey { get; set; } = null!;
    public string Description { get; set; } = null!;
    public long Start { get; set; }
    public long Stop { get; set; }

    /// <summary>By name.</summary>
    public Dictionary<string, LimitedMissionClient>? Missions { get; set; }

    public int ComebackDays { get; set; }
    public string? Popup { get; set; }
    public string? Type { get; set; }
    public int MinAccountAge { get; set; }
    public int MaxAccountAge { get; set; }
}
