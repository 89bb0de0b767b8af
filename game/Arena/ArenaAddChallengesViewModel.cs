using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Buys more tries for stones. Each refill of a day costs more than the one before.</summary>
public partial class ArenaAddChallengesViewModel(IPopupFactory popupFactory, INetworkService networkService, OwnedThings owned, Refills refills)
    : VisualViewModelBase, IRecipient<RefillableCurrencyResetMessage>, IRecipient<OwnedChangedMessage>
{
    /// <summary>Shared with the screen that opened this one, and changed in place.</summary>
    private RefillableCurrencyProgress currencyDetails = null!;
    private bool isBuying;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanAfford))] private long currentCost;
    [ObservableProperty] private long nextReset;

    public virtual int AddCount
    {
        get;
        set
        {
            if (SetProperty(ref field, value))
                OnPropertyChanged(nameof(CanSubtract));
        }
    }

    protected INetworkService Network => networkService;
    protected Refills Refills => refills;
    protected virtual RefillableCurrency Currency => RefillableCurrency.Arena;
    protected virtual string SuccessKey => "UI/ArenaRefillSuccess";

    public bool CanSubtract => AddCount > 1;
    public long StonesInInventory => owned.TotalStones;
    public bool CanAfford => StonesInInventory >= CurrentCost;

    public void Initialize(RefillableCurrencyProgress? progress)
    {
        currencyDetails = progress ?? throw new ArgumentNullException(nameof(progress), "Open this screen with the currency that it refills.");
        StartOver();
        viewMessenger.RegisterAll(this);
    }

    public virtual void SetCost(int times) => CurrentCost = Tables.ArenaRefillStonesCost(times, refills.ArenaBoughtToday);

    public void AdjustCurrentCount(int amount)
    {
        AddCount = Math.Max(1, AddCount + amount);
        SetCost(AddCount);
    }

    public async Task AddChallengesAsync()
    {
        if (isBuying || AddCount < 1)
            return;
        if (!CanAfford)
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/ArenaAddChallengesNotEnoughStones").Forget();
            return;
        }

        isBuying = true;
        try
        {
            if (await RefillAsync(AddCount) is not { } currency)
                return;
            (currencyDetails.Amount, currencyDetails.TimeUntilNextRegen) = (currency.Amount, currency.TimeUntilNextRegen);
            StartOver();
            NextReset = currency.TimeUntilReset;
            await popupFactory.ShowWarningPopupOnTopForKeyAsync(SuccessKey, waitForClose: true);
            if (popupFactory.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view)
                await popupFactory.CloseThisPopupAsync(view);
        }
        finally
        {
            isBuying = false;
        }
    }

    /// <summary>Nothing if it was refused.</summary>
    protected virtual async Task<RefillableCurrencyProgress?> RefillAsync(int times) =>
        await networkService.Do(new ArenaRequest { RefillArenaChallenges = times }).FetchAsync<ArenaResponse>() is { IsErroredOrMaintenance: false } response
            ? response.ArenaCurrency : null;

    public virtual void Receive(RefillableCurrencyResetMessage message) => StartOver();

    public void Receive(OwnedChangedMessage message)
    {
        OnPropertyChanged(nameof(StonesInInventory));
        OnPropertyChanged(nameof(CanAfford));
    }

    /// <summary>With one; with none, where no more can be bought.</summary>
    private void StartOver()
    {
        AddCount = 1;
        SetCost(AddCount);
        // At midnight the player has a new day's, while the screen below may have passed on a copy.
        NextReset = refills.Progress.GetValueOrDefault(Currency, currencyDetails).TimeUntilReset;
    }
}
