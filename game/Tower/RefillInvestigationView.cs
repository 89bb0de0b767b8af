/*
 * Lets the player sell tickets for extra investigations, or buy them, in two popups that share one
 * generic base. The wired methods of the base turn key presses and held buttons into calls to
 * DoAdd and DoSubtract on the view model, and the refill button into DoRefillAsync with texts that
 * each subclass supplies. A hold runs as a loop that calls its step, waits, and shortens the wait,
 * until the button is released or the view exits. The ticket view model adds the rules for paying:
 * one ticket for each investigation, with the tickets in the inventory as the limit.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sells investigations for one ticket each.</summary>
public sealed class RefillDailyInvestigationTicketsViewModel(
    IPopupFactory popupFactory, INetworkService networkService, Refills refills, IInventoryProvider inventory)
    : RefillInvestigationViewModel(popupFactory, networkService, refills, inventory)
{
    public long TicketsInInventory => Inventory.GetAmount(InventoryCategory.Tickets, Tables.MAIN_TOWER_INVESTIGATE_TICKET_NAME);
    /// <summary>
    /// Capped before the cast, because the inventory counts in long and a larger number would
    /// overflow an int.
    /// </summary>
    public override int RefillLimit => (int)Math.Min(int.MaxValue, TicketsInInventory);
    /// <summary>
    /// Zero while no currency details are loaded, which also makes CanRefill false, so nothing can
    /// be bought before then.
    /// </summary>
    public override long Cost => CurrencyDetails is null ? 0 : InvestigationsToAdd;
    /// <summary>
    /// Strictly less, so that one more still fits: with 3 tickets the player can go from 2 to 3,
    /// but not beyond.
    /// </summary>
    public override bool CanAdd => InvestigationsToAdd < TicketsInInventory;
    public override bool CanConsume => TicketsInInventory >= Cost;
    public override bool CanRefill => Cost > 0 && CanConsume;

    protected override Task OnRefilledAsync()
    {
        // The count is read from the inventory and has no observable field behind it, so the
        // change must be announced by hand.
        OnPropertyChanged(nameof(TicketsInInventory));
        return Task.CompletedTask;
    }
}

/// <summary>Base of the popups that sell investigations. Held buttons count faster and faster.</summary>
public abstract class RefillInvestigationView<T> : UICanvasComponentView<T> where T : RefillInvestigationViewModel
{
    [Authored] private float initialWait = 1;
    /// <summary>
    /// Seconds of holding until the wait has shrunk to minWait. The elapsed time is divided by it,
    /// so it must be above zero.
    /// </summary>
    [Authored] private float duration = 1;
    [Authored] private float minWait = 0.1f;
    private readonly LatestTask hold = new();

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>
    /// These keys are given without the "UI/" prefix, which DoRefillAsync puts in front.
    /// </summary>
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
        // Without this a button still held when the view closes would go on counting.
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
                // The step comes before the first wait, so a short tap counts exactly once.
                step();
                await Wait.Seconds(wait, cancel);
                elapsed = Math.Min(elapsed + wait, duration);
                // Goes from initialWait down to minWait along the easing curve. With the defaults
                // the first wait is 1 second, elapsed then reaches the duration, and each later
                // wait is 1 + (0.1 - 1) * 1 = 0.1 seconds.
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
