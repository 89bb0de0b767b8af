using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>The rarities and elements that the player wants to see. All lists share one, so a choice lasts.</summary>
public sealed partial class MonsterInstanceDetailsCollectionSortFilter : ObservableObject
{
    [ObservableProperty] private RarityFilter rarityFilter = new(MonsterRarityFlags.All);
    [ObservableProperty] private ElementFilter elementFilter = new(ElementFlags.All);

    /// <summary>Made anew, so that it knows the present choice.</summary>
    public MultiFilter<MonsterInstanceDetails> GetFilter() => MonsterInstanceDetails.CreateMonsterInstanceFilter(RarityFilter, ElementFilter);

    public MultiComparer<MonsterInstanceDetails> GetComparer() => MonsterInstanceDetails.CreateDefaultSorter();

    public void FilterList(List<MonsterInstanceDetails> list) => CollectionFilterUtility.FilterList(list, GetFilter());
}
