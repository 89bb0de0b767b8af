/*
 * One step of an IAPTrackClient, with its rewards' claim states.
 */
namespace Duskmere;

public sealed class IAPTrackItemClient
{
    public string? Name { get; set; }
    public int Progress { get; set; }

    /// <summary>The rank that unlocks it.</summary>
    public int Requirement { get; set; }

    /// <summary>
    /// Three separate flags, so claiming one reward leaves the others open.
    /// </summary>
    public bool ClaimedFree { get; set; }
    public bool ClaimedPaid { get; set; }
    public bool ClaimedPaid2 { get; set; }
    public string? FreePkgId { get; set; }
}
