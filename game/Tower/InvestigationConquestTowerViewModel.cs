using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>All floors that the player has won, the highest first, to be investigated.</summary>
public sealed partial class InvestigationConquestTowerViewModel(EventsService eventsService, TowerService tower, IPopupFactory popupFactory)
    : VisualViewModelBase, IRecipient<RefillableCurrencyResetMessage>, IRecipient<OwnedChangedMessage>
{
    private long challengeFloor;

    [ObservableProperty] private List<InvestigateFloorDetails> floors = [];
    [ObservableProperty] private Task<List<InvestigateFloorDetails>>? floorsRequestAsync;
    [ObservableProperty] private long dailyInvestigations;

    public long Tickets => tower.Tickets;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        eventsService.AddListener(UpdateEvents);
        viewMessenger.RegisterAll(this);
        eventsService.InitializConquestDetailsAsync(force: false).Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        UpdateRuns();
    }

    public void Receive(RefillableCurrencyResetMessage message) => UpdateRuns();

    public void Receive(OwnedChangedMessage message) => UpdateRuns();

    public void UpdateEvents(EventsServiceResponse response)
    {
        challengeFloor = response.ConquestFloor;
        FloorsRequestAsync = GetFloorsAsync();
        UpdateRuns();
    }

    public async Task<List<InvestigateFloorDetails>> GetFloorsAsync() => Floors = await tower.GetWonFloorsAsync(challengeFloor);

    public void OpenRecharge()
    {
        if (Tickets < 1)
            RefillDailyInvestigationView.Show(popupFactory);
        else
            RefillDailyInvestigationTicketsView.Show(popupFactory);
    }

    private void UpdateRuns()
    {
        DailyInvestigations = tower.FreeRuns;
        OnPropertyChanged(nameof(Tickets));
    }
}
