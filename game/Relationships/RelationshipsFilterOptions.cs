using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

public enum RelationshipFilterOrder
{
    /// <summary>Relationships that can be completed come first.</summary>
    Default = 0,
    Completion = 1,
    Members = 2,

    /// <summary>The same as by completion, but with completed ones at the end.</summary>
    IncompleteDescendingOrder = 3,
}

/// <summary>Which relationships a list shows, and in which order.</summary>
public sealed partial class RelationshipsFilterOptions : ObservableObject
{
    [ObservableProperty] private RelationshipFilterOrder order;
    [ObservableProperty] private bool showFlat = true;
    [ObservableProperty] private bool showPercent = true;
    [ObservableProperty] private Dictionary<BattleStats, bool> stats = Enum.GetValues<BattleStats>().ToDictionary(static x => x, static _ => true);

    /// <param name="refresh">Whether listeners are notified of the change.</param>
    public void SetStat(BattleStats stat, bool value, bool refresh)
    {
        Stats[stat] = value;
        if (refresh)
            Stats = new(Stats);
    }

    public void SetTypes(bool value) => (ShowFlat, ShowPercent) = (value, value);

    public void SelectAllStats() => Stats = Stats.ToDictionary(static x => x.Key, static _ => true);

    public void UnselectAllStats() => Stats = Stats.ToDictionary(static x => x.Key, static _ => false);

    /// <summary>Whether the relationship passes the filter. Bonuses that grow with the rank are of neither kind.</summary>
    public bool FilterIncluded(RelationshipDetails item) =>
        (ShowFlat || !item.HasFlatBonus) && (ShowPercent || !item.HasPercentBonus) && IsOn(item.FlatBonusStat)
            && IsOn(item.PercentBonusStat) && IsOn(item.RankScaleBonusesStat);

    public int Sort(RelationshipDetails x, RelationshipDetails y) => Order switch
    {
        RelationshipFilterOrder.Default => y.Claimable.CompareTo(x.Claimable),
        RelationshipFilterOrder.Completion => y.Completeness.CompareTo(x.Completeness),
        RelationshipFilterOrder.Members => y.TotalCount.CompareTo(x.TotalCount),
        RelationshipFilterOrder.IncompleteDescendingOrder when x.Completed || y.Completed => x.Completed.CompareTo(y.Completed),
        RelationshipFilterOrder.IncompleteDescendingOrder when x.Claimable != y.Claimable => y.Claimable.CompareTo(x.Claimable),
        RelationshipFilterOrder.IncompleteDescendingOrder => y.Completeness.CompareTo(x.Completeness),
        _ => 0,
    };

    private bool IsOn(BattleStats? stat) => stat is not { } one || Stats.GetValueOrDefault(one, true);
}
