using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Base of all pages of spins.</summary>
public abstract class SpinsView<T> : SpecialDetailsControllerBase<T> where T : TimedCumulativeBonusViewModel
{
    [Authored] private string gachaName = "MaestroGacha";

    public override string ItemName => gachaName;

    [Wired]
    public void DoStatusRequest() => ViewModel.DoStatusRequest();

    [Wired]
    public void DoRefreshCountdown() => ViewModel.DoRefreshCountdown();

    [Wired]
    public void DoFreeSpin() => ViewModel.DoFreeSpin();

    [Wired]
    public void DoSpin1() => ViewModel.DoSpin1Async(tickets: false).Forget();

    [Wired]
    public void DoSpin10() => ViewModel.DoSpin10Async(tickets: false).Forget();
}

/// <summary>A page of spins that cost stones or tickets.</summary>
public sealed class TimedCumulativeBonusView : SpinsView<TimedCumulativeBonusViewModel>
{
    [Inject] private PopupNavigation navigation = null!;

    [Authored] private PropertyBindingReference<bool> useTicketsBinding = new();
    [Authored] private SwitchToggle? ticketsToggle;
    [Authored] private int spin1TicketCost = 1;
    [Authored] private int spin10TicketsCost = 10;

    /// <summary>Address and name of the shop that belongs to the package.</summary>
    [Authored] private string ExchangeShopNavigation = "";
    [Authored] private string ExchangeShopName = "";

    [Wired]
    public void DoSpin1WithTickets() => ViewModel.DoSpin1Async(tickets: true).Forget();

    [Wired]
    public void DoSpin10WithTickers() => ViewModel.DoSpin10Async(tickets: true).Forget();

    [Wired]
    public void DoToggleTickets() => ViewModel.DoToggleTickets();

    [Wired]
    public void DoExchangeShop()
    {
        if (ExchangeShopName.Length > 0 && ExchangeShopNavigation.Length > 0)
            navigation.Navigate(ExchangeShopNavigation, [ExchangeShopName]);
    }

    protected override void OnSpecialDetailViewModelInitialized()
    {
        ViewModel.Initialize(ItemName, spin1TicketCost, spin10TicketsCost, SpecialViewModel);
        useTicketsBinding.Bind(this, ShowChoice);
    }

    protected override void OnDestroyed()
    {
        useTicketsBinding.Unbind(ShowChoice);
        base.OnDestroyed();
    }

    private void ShowChoice(bool isForTickets) => ticketsToggle?.SetToggleStart(isForTickets);
}
