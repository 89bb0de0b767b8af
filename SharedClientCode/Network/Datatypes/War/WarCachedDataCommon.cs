/*
 * Holds a war's map, castles and scores, as a base for WarCachedDataClient.
 */
namespace Duskmere;

public class WarCachedDataCommon
{
    public int WarMapIndex { get; set; }
    public List<WarScore>? Scores { get; set; }
    public List<string>? TodaysTopGuilds { get; set; }
    /// <summary>
    /// A list of its own beside Scores, so filling one leaves the other unchanged.
    /// </summary>
    public List<WarScore>? FinalStanding { get; set; }
    public int Day { get; set; }
    public Dictionary<string, WarCastle>? Castles { get; set; }
    public long WarEndUTC { get; set; }

    /// <summary>By day.</summary>
    public Dictionary<int, List<WarScore>>? PreviousScores { get; set; }
}
