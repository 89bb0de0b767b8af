using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Buys more investigations for today: the player chooses how many, and pays once.</summary>
public abstract partial class RefillInvestigationViewModel : EmptyViewModel, IFollowsOwned, IRecipient<RefillableCurrencyResetMessage>
{
    private readonly IPopupFactory popupFactory;
    private readonly INetworkService networkService;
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
    [NotifyPropertyChangedFor(nameof(Cost), nameof(CostShown), nameof(CanConsume), nameof(CanAdd), nameof(CanSubtract), nameof(CanRefill), nameof(CanAsk), nameof(TotalInvestigations))]
    private int investigationsToAdd;

    protected RefillInvestigationViewModel(IPopupFactory popupFactory, INetworkService networkService, Refills refills, IInventoryProvider inventory)
    {
        (this.popupFactory, this.networkService, Refills, Inventory) = (popupFactory, networkService, refills, inventory);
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

    public void OnOwnedChanged() => OnPropertyChanged(string.Empty);

    /// <summary>Updates numbers and prices on a new day.</summary>
    public void Receive(RefillableCurrencyResetMessage message)
    {
        StartCountdown();
        InvestigationsToAdd = Math.Min(InvestigationsToAdd, RefillLimit);
        OnPropertyChanged(string.Empty);
    }

    public void DoAdd(int step)
    {
        if (CanAdd)
            InvestigationsToAdd = Math.Min(InvestigationsToAdd + step, RefillLimit);
    }

    public void DoSubtract(int step) => InvestigationsToAdd = Math.Max(InvestigationsToAdd - step, 0);

    public void StartCountdown()
    {
        RefreshCurrency();
        Countdown = CurrencyDetails?.TimeUntilReset ?? 0;
    }

    public void RefreshCurrency()
    {
        Investigations = Refills.Amounts.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);
        CurrencyDetails = Refills.Progress.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);
    }

    public async Task DoRefillAsync(string titleKey, string messageKey, string confirmKey, QuestionKind kind)
    {
        if (isBuying || (RefillLimit > 0 && !await popupFactory.ShowConfirmationPopupOnTopAsync($"UI/{titleKey}", $"UI/{messageKey}", $"UI/{confirmKey}", kind: kind)))
            return;
        if (!CanRefill)
        {
            await popupFactory.ShowWarningPopupOnTopAsync("UI/InvestigationRefillVIPLimitTitle", "UI/InvestigationRefillVIPLimitContent", waitForClose: true);
            return;
        }
        isBuying = true;
        try
        {
            var response = await networkService.Do(new EventsRequest { RefillConquestInvestigate = InvestigationsToAdd }).IgnoreCache(true).FetchGoodAsync<EventsResponse>();
            if (response is null)
                return;
            InvestigationsToAdd = 0;
            RefreshCurrency();
            await OnRefilledAsync();
        }
        finally
        {
            isBuying = false;
        }
    }

    protected virtual Task OnRefilledAsync() => Task.CompletedTask;
}

/// <summary>Sells investigations for stones. Each one of a day costs more than the last, and a higher loyalty level allows more of them.</summary>
public sealed class RefillDailyInvestigationViewModel : RefillInvestigationViewModel
{
    private readonly IPopupFactory popupFactory;
    private readonly PlayerProfile player;
    private readonly IncidentalService incidentals;

    public RefillDailyInvestigationViewModel(
        IPopupFactory popupFactory, INetworkService networkService, PlayerProfile player, Refills refills, IInventoryProvider inventory, IncidentalService incidentals)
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

/// <summary>Sells investigations for one ticket each.</summary>
public sealed class RefillDailyInvestigationTicketsViewModel(
    IPopupFactory popupFactory, INetworkService networkService, Refills refills, IInventoryProvider inventory)
    : RefillInvestigationViewModel(popupFactory, networkService, refills, inventory)
{
    public long TicketsInInventory => Inventory.GetAmount(InventoryCategory.Tickets, Tables.MAIN_TOWER_INVESTIGATE_TICKET_NAME);
    public override int RefillLimit => (int)Math.Min(int.MaxValue, TicketsInInventory);
    public override long Cost => CurrencyDetails is null ? 0 : InvestigationsToAdd;
    public override bool CanAdd => InvestigationsToAdd < TicketsInInventory;
    public override bool CanConsume => TicketsInInventory >= Cost;
    public override bool CanRefill => Cost > 0 && CanConsume;

    protected override Task OnRefilledAsync()
    {
        OnPropertyChanged(nameof(TicketsInInventory));
        return Task.CompletedTask;
    }
}

/// <summary>Base of the popups that sell investigations. Held buttons count faster and faster.</summary>
public abstract class RefillInvestigationView<T> : UICanvasComponentView<T> where T : RefillInvestigationViewModel
{
    [Authored] private float initialWait = 1;
    [Authored] private float duration = 1;
    [Authored] private float minWait = 0.1f;
    private readonly LatestTask hold = new();

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected abstract string TitleKey { get; }
    protected abstract string MessageKey { get; }
    protected abstract string ConfirmKey { get; }
    protected abstract QuestionKind Kind { get; }

    /// <summary>By keys, which can't hold the button.</summary>
    [Wired]
    public void DoAdd(int step) => ViewModel.DoAdd(step);

    [Wired]
    public void DoSubtract(int step) => ViewModel.DoSubtract(step);

    [Wired]
    public void DoHoldAdd() => HoldAsync(() => ViewModel.DoAdd(1)).Forget();

    [Wired]
    public void DoHoldSubtract() => HoldAsync(() => ViewModel.DoSubtract(1)).Forget();

    [Wired]
    public void CancelHold() => hold.Cancel();

    [Wired]
    public void DoRefill() => ViewModel.DoRefillAsync(TitleKey, MessageKey, ConfirmKey, Kind).Forget();

    [Wired]
    public void DoRestartCountdown() => ViewModel.StartCountdown();

    protected override void OnViewExit()
    {
        CancelHold();
        base.OnViewExit();
    }

    private async Task HoldAsync(Action step)
    {
        var cancel = hold.Begin(DestroyToken);
        var (elapsed, wait) = (0f, initialWait);
        try
        {
            while (true)
            {
                step();
                await Wait.Seconds(wait, cancel);
                elapsed = Math.Min(elapsed + wait, duration);
                wait = initialWait + (minWait - initialWait) * Math.Clamp(Maths.Easing.EaseOutExpo(elapsed / duration), 0, 1);
            }
        }
        catch (OperationCanceledException)
        {
            // The player let go of the button.
        }
    }
}

public sealed class RefillDailyInvestigationView : RefillInvestigationView<RefillDailyInvestigationViewModel>
{
    [Authored] private string confirmationPopupTitle = "DailyInvestigationConfirmTitle";
    [Authored] private string confirmationPopupMessage = "DailyInvestigationConfirmMessage";

    protected override string TitleKey => confirmationPopupTitle;
    protected override string MessageKey => confirmationPopupMessage;
    protected override string ConfirmKey => "RefillBuy";
    protected override QuestionKind Kind => QuestionKind.Payment;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<RefillDailyInvestigationView>().Forget();
}

public sealed class RefillDailyInvestigationTicketsView : RefillInvestigationView<RefillDailyInvestigationTicketsViewModel>
{
    [Authored] private string confirmationPopupTitle = "RefillDailyInvestigationTicketsConfirmTitle";
    [Authored] private string confirmationPopupMessage = "RefillDailyInvestigationTicketsConfirmMessage";

    protected override string TitleKey => confirmationPopupTitle;
    protected override string MessageKey => confirmationPopupMessage;
    protected override string ConfirmKey => "Use";
    protected override QuestionKind Kind => QuestionKind.Usual;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<RefillDailyInvestigationTicketsView>().Forget();
}
