namespace Duskmere;

public static class PlatoonTypeExtensions
{
    public static (int First, int Count) NeededPlatoons(this PlatoonType type) => type switch
    {
        PlatoonType.Main => (0, Constants.PLATOONS_PER_PAGE),
        PlatoonType.War => (0, Constants.PLATOONS_WAR_SIZE),
        PlatoonType.Arena => (0, Constants.PLATOONS_ARENA_SIZE),
        PlatoonType.Raid => (0, Constants.PLATOONS_RAID_SIZE),
        _ => throw new ArgumentException("Unexpected platoon type:" + type),
    };

    /// <summary>The page whose teams fight: the mode's own, else the one that the player has chosen.</summary>
    public static int PageOf(this IReadOnlyDictionary<PlatoonType, int>? pages, PlatoonType type) =>
        pages is null ? 0 : pages.TryGetValue(type, out var page) ? page : pages.GetValueOrDefault(PlatoonType.Main);
}
