using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

public sealed partial class InvestigationViewModel(IPopupFactory popupFactory, INetworkService networkService) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Floor))] private InvestigateFloorDetails? details;
    [ObservableProperty] private List<InvestigateRow> investigateResults = [];
    [ObservableProperty] private bool isInvestigationFinished;

    public int Floor => Details?.Floor ?? 0;

    public void Initialize(InvestigateFloorDetails? floor, List<PackagePayout> payouts, long? rankXp = null)
    {
        Details = floor;
        if (floor is not null)
            InvestigateResults = [.. payouts.Select((x, i) => new InvestigateRow(WithoutGold(x), i, floor, rankXp / payouts.Count ?? floor.RankXp,
                x.Currency?.GetValueOrDefault(Constants.GOLD) ?? 0))];
    }

    public async Task InitializeAsync(InvestigateFloorDetails? floor, ConquestInvestigate order, IVisualBase view)
    {
        Details = floor;
        var response = await networkService.Do(new EventsRequest { ConquestInvestigate = order }).IgnoreCache(true).FetchGoodAsync<EventsResponse>();
        if (response is not null)
            Initialize(floor, response.InvestigatePayouts ?? [], response.InvestigateRankXp);
        else
            await popupFactory.CloseThisPopupAsync(view);
    }

    private static PackagePayout WithoutGold(PackagePayout payout)
    {
        var rest = new PackagePayout(payout);
        rest.Currency?.Remove(Constants.GOLD);
        return rest;
    }
}
