/*
 * Holds the number of investigations that the player wants to add, and sends it as one request.
 * Subclasses set the price, the limit and what may be bought, while this base keeps the chosen
 * number between zero and that limit. Amounts and reset time come from Refills through
 * RefreshCurrency, which runs at construction, on a new day and after a purchase. DoRefillAsync
 * asks for confirmation, checks again, sends the request, and then lets the subclass react through
 * OnRefilledAsync.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Buys more investigations for today: the player chooses how many, and pays once.</summary>
public abstract partial class RefillInvestigationViewModel : EmptyViewModel, IFollowsOwned, IRecipient<RefillableCurrencyResetMessage>
{
    private readonly IPopupFactory popupFactory;
    private readonly INetworkService networkService;
    /// <summary>
    /// True only while a request is under way, so that a second one can't start beside it.
    /// </summary>
    private bool isBuying;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(TotalInvestigations))]
    private long investigations;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Cost), nameof(CostShown), nameof(CanConsume), nameof(CanRefill), nameof(CanAsk), nameof(RefillLimit), nameof(CanAdd))]
    private RefillableCurrencyProgress? currencyDetails;

    /// <summary>Time until the next day brings free investigations.</summary>
    [ObservableProperty] private long countdown;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Cost), nameof(CostShown), nameof(CanConsume), nameof(CanAdd), nameof(CanSubtract),
        nameof(CanRefill), nameof(CanAsk), nameof(TotalInvestigations))]
    private int investigationsToAdd;

    protected RefillInvestigationViewModel(IPopupFactory popupFactory, INetworkService networkService, Refills refills, IInventoryProvider inventory)
    {
        (this.popupFactory, this.networkService, Refills, Inventory) = (popupFactory, networkService, refills, inventory);
        // Must come after the assignments above, since it reads Refills.
        StartCountdown();
    }

    public IInventoryProvider Inventory { get; }
    public long TotalInvestigations => Investigations + InvestigationsToAdd;
    public bool CanSubtract => InvestigationsToAdd > 0;

    public abstract int RefillLimit { get; }
    public abstract long Cost { get; }
    public virtual long CostShown => Cost;
    public abstract bool CanAdd { get; }
    public abstract bool CanConsume { get; }
    public abstract bool CanRefill { get; }

    /// <summary>At the day's limit the button says why nothing can be bought.</summary>
    public bool CanAsk => CanRefill || RefillLimit <= 0;
    protected Refills Refills { get; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    /// <summary>
    /// An empty name tells listeners that all properties may have changed, which covers those
    /// computed from the inventory.
    /// </summary>
    public void OnOwnedChanged() => OnPropertyChanged(string.Empty);

    /// <summary>Updates numbers and prices on a new day.</summary>
    public void Receive(RefillableCurrencyResetMessage message)
    {
        StartCountdown();
        // Only after the refresh, since the limit may depend on the new day's details.
        InvestigationsToAdd = Math.Min(InvestigationsToAdd, RefillLimit);
        OnPropertyChanged(string.Empty);
    }

    public void DoAdd(int step)
    {
        // A large step stops at the limit: with 5 chosen, a limit of 8 and a step of 10, the
        // result is 8.
        if (CanAdd)
            InvestigationsToAdd = Math.Min(InvestigationsToAdd + step, RefillLimit);
    }

    /// <summary>
    /// Never below zero: 3 chosen minus a step of 10 gives 0.
    /// </summary>
    public void DoSubtract(int step) => InvestigationsToAdd = Math.Max(InvestigationsToAdd - step, 0);

    public void StartCountdown()
    {
        RefreshCurrency();
        Countdown = CurrencyDetails?.TimeUntilReset ?? 0;
    }

    public void RefreshCurrency()
    {
        // A currency without an entry counts as 0 here, and leaves the details null below.
        Investigations = Refills.Amounts.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);
        CurrencyDetails = Refills.Progress.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);
    }

    public async Task DoRefillAsync(string titleKey, string messageKey, string confirmKey, QuestionKind kind)
    {
        // At a limit of zero or less the question is skipped, so the player goes straight to the
        // warning below.
        if (isBuying
            || (RefillLimit > 0 && !await popupFactory.ShowConfirmationPopupOnTopAsync($"UI/{titleKey}", $"UI/{messageKey}", $"UI/{confirmKey}", kind: kind)))
        {
            return;
        }
        // Checked after the question, because the number, the stock or the day may have changed
        // while the popup was open.
        if (!CanRefill)
        {
            await popupFactory.ShowWarningPopupOnTopAsync("UI/InvestigationRefillVIPLimitTitle", "UI/InvestigationRefillVIPLimitContent", waitForClose: true);
            return;
        }
        isBuying = true;
        try
        {
            var response = await networkService.Do(new EventsRequest { RefillConquestInvestigate = InvestigationsToAdd })
                .IgnoreCache(true).FetchGoodAsync<EventsResponse>();
            // Without a good response the chosen number stays, so the player can try again.
            if (response is null)
                return;
            InvestigationsToAdd = 0;
            RefreshCurrency();
            await OnRefilledAsync();
        }
        finally
        {
            // Also reached after a null response or an exception, otherwise the popup could never
            // buy again.
            isBuying = false;
        }
    }

    /// <summary>
    /// Runs only after a successful purchase, when the chosen number is already zero and the
    /// amounts are refreshed.
    /// </summary>
    protected virtual Task OnRefilledAsync() => Task.CompletedTask;
}
