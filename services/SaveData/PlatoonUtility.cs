using Duskmere;

namespace Nightlore;

/// <summary>Numbers every place of a page: line-up after line-up, six places each.</summary>
public static class PlatoonUtility
{
    public const int Characters = Constants.PLATOON_SIZE;
    public const int Lineups = Constants.PLATOONS_PER_PAGE;
    public const int Pages = Constants.PLATOONS_PAGE_LIMIT;

    public static int ToIndex(int lineupIndex, int characterIndex) => lineupIndex * Characters + characterIndex;

    /// <summary>Any negative number is no place: -1 and -1.</summary>
    public static void FromIndex(int index, out int lineupIndex, out int characterIndex) =>
        (lineupIndex, characterIndex) = index < 0 ? (-1, -1) : (index / Characters, index % Characters);
}
