namespace Duskmere;

/// <summary>Only what has changed.</summary>
public sealed class SetPlatoonsRequest : GameRequest
{
    public List<SetMobsDescription>? SetPlatoons { get; set; }
    public List<SetLockDescription>? LockPlatoons { get; set; }
    public Dictionary<int, string>? SetPageName { get; set; }

    /// <summary>Which page each mode now uses.</summary>
    public Dictionary<PlatoonType, int>? PlatoonTypePage { get; set; }

    /// <summary>The characters of a lineup, in the order of their slots.</summary>
    public sealed record SetMobsDescription(int PageIndex, int PlatoonIndex, List<string> Mobs);

    public sealed record SetLockDescription(int PageIndex, int PlatoonIndex, bool PlatoonLock);
}
