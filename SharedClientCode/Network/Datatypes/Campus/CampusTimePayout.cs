/*
 * Adds up campus output over time: AddPayout merges another instance into this one in place.
 * Capital and inspiration go through Sum, because each amount array is only meaningful with its
 * index, and the rank experience is added directly.
 */
namespace Duskmere;

/// <summary>What a span of time on the campus has produced.</summary>
public sealed class CampusTimePayout
{
    public float[]? Capital { get; set; }
    public int CapitalIndex { get; set; }
    public float[]? Inspiration { get; set; }
    public int InspirationIndex { get; set; }
    public PackagePayout? Payout { get; set; }
    public long CampusRankXp { get; set; }
    public long ConquestRankXp { get; set; }

    /// <summary>In seconds.</summary>
    public long TimePassed { get; set; }

    public long Xp => CampusRankXp + ConquestRankXp;

    /// <summary>Sums the steps of one time skip. Values that are missing here are copied.</summary>
    public void AddPayout(CampusTimePayout ctp)
    {
        (Capital, CapitalIndex) = Sum(Capital, CapitalIndex, ctp.Capital, ctp.CapitalIndex);
        (Inspiration, InspirationIndex) = Sum(Inspiration, InspirationIndex, ctp.Inspiration, ctp.InspirationIndex);
        // The first payout is taken over by reference, so both instances share that object
        // afterwards.
        if (Payout == null)
            Payout = ctp.Payout;
        else if (ctp.Payout != null)
            Payout.AddPayout(ctp.Payout);
        CampusRankXp += ctp.CampusRankXp;
        ConquestRankXp += ctp.ConquestRankXp;
    }

    private static (float[]? Amounts, int Index) Sum(float[]? own, int ownIndex, float[]? added, int addedIndex)
    {
        // With one side missing, the other side's array itself is returned with its own index.
        // With both missing, the result is null with the added index.
        if (own == null || added == null)
            return own == null ? (added, addedIndex) : (own, ownIndex);
        // The index given out here replaces ownIndex and must be stored together with the array.
        ClientCampus.AddToCapitalInspiration(own, ownIndex, added, addedIndex, out var index);
        return (own, index);
    }
}
