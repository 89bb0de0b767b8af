using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Sells investigations for stones. Each one of a day costs more than the last, and a higher loyalty level allows more of them.</summary>
public sealed class RefillDailyInvestigationViewModel : RefillInvestigationViewModel
{
    private readonly IPopupFactory popupFactory;
    private readonly PlayerProfile player;
    private readonly IncidentalService incidentals;

    public RefillDailyInvestigationViewModel(
        IPopupFactory popupFactory, INetworkService networkService, PlayerProfile player, Refills refills,
        IInventoryProvider inventory, IncidentalService incidentals)
        : base(popupFactory, networkService, refills, inventory)
    {
        (this.popupFactory, this.player, this.incidentals) = (popupFactory, player, incidentals);
        incidentals.RegisterListener(OnAnswer);
    }

    public long StonesInInventory => Inventory.GetAmount(InventoryKeys.TotalStones);
    public override int RefillLimit => Tables.InvestigateRefillsLeft(BoughtToday, player.VipLevel);
    public override long Cost => CurrencyDetails is null ? 0 : Tables.InvestigateRefillStonesCost(InvestigationsToAdd, BoughtToday);

    /// <summary>The price with one more.</summary>
    public long NextCost => Tables.InvestigateRefillStonesCost(InvestigationsToAdd + 1, BoughtToday);

    /// <summary>Who can't pay for even one reads what it would cost.</summary>
    public override long CostShown => InvestigationsToAdd == 0 && RefillLimit > 0 && StonesInInventory < NextCost ? NextCost : Cost;
    public override bool CanAdd => InvestigationsToAdd < RefillLimit && StonesInInventory >= NextCost;
    public override bool CanConsume => StonesInInventory >= Cost;
    public override bool CanRefill => RefillLimit > 0 && Cost > 0 && CanConsume && InvestigationsToAdd <= RefillLimit;
    private int BoughtToday => Refills.InvestigationsBoughtToday;

    public override void OnExited()
    {
        base.OnExited();
        incidentals.UnregisterListener(OnAnswer);
    }

    protected override Task OnRefilledAsync() =>
        popupFactory.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view ? popupFactory.CloseThisPopupAsync(view) : Task.CompletedTask;

    private void OnAnswer(GameResponse response)
    {
        RefreshCurrency();
        OnPropertyChanged(nameof(StonesInInventory));
    }
}
