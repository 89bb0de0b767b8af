using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A page with one egg at a time: tickets buy it and warm it until something hatches. The server decides everything.</summary>
public sealed partial class EggSpecialViewModel(
    ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger, NetworkService networkService, IPopupFactory popupFactory,
    INLInventoryProvider inventory, SpecialsService specialsService, IModelMultiContainerProvider catalogue)
        : GenericExchangeShopViewModel(exchangeShopService, player, logger)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(EggPurchaseTicketsHeld))] private string eggPurchaseTicket = nameof(EggPurchaseTicket);
    [ObservableProperty, NotifyPropertyChangedFor(nameof(EggWarmingsTicketsHeld))] private string eggWarmingTicket = nameof(EggWarmingTicket);

    /// <summary>Whether the server has sent the egg's state.</summary>
    [ObservableProperty] private bool isInitialized;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(TicketsHeld), nameof(EggPurchaseTicketsHeld), nameof(EggWarmingsTicketsHeld),
        nameof(CanPressButton), nameof(CanPressButtonAndAfford))]
    private bool isDoingRequest;

    /// <summary>The price of the next press.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(TicketsHeld), nameof(EggPurchaseTicketsHeld), nameof(EggWarmingsTicketsHeld),
        nameof(CanPressButton), nameof(TicketMicroIcon), nameof(CanPressButtonAndAfford))]
    private string ticketName = "";

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanPressButton), nameof(CanPressButtonAndAfford))] private long ticketCost;

    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(ButtonLocalizationKey), nameof(HasEgg), nameof(EggImageAddress), nameof(StandAddress),
        nameof(EggPurchaseTicketsHeld), nameof(EggWarmingsTicketsHeld), nameof(Warmth), nameof(StateKey))]
    private int level;

    /// <summary>Whether the last warming had no effect.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(StateKey))] private bool hasStayed;

    /// <summary>Whether something moves in the egg.</summary>
    [ObservableProperty] private bool isStirring;

    /// <summary>Whether the creature that has just hatched sits in the nest, which it does for a moment.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(StateKey))] private bool hasGuest;
    [ObservableProperty] private string guestPicture = "";

    [ObservableProperty] private bool showPurchaseParticle;

    /// <summary>Whether the trades have been loaded.</summary>
    [ObservableProperty] private bool exchangeShopReady;

    private const double SecondsOfStirring = 0.9;
    private const double SecondsInSight = 2;

    private float buttonPressDelaySeconds = 0.5f;
    private SpecialViewModel? specialViewModel;

    private static EventSystem Events => Host.Current.Part<EventSystem>();

    public string EggGachaName { get; private set; } = "";
    public string BuyEggLocalizationKey { get; private set; } = "";
    public string WarmEggLocalizationKey { get; private set; } = "";
    public bool HasEgg => Level > 0;
    public string EggImageAddress => Level switch { 3 => "EggSSR", 2 => "EggSR", _ => "EggR" };
    public string StandAddress => HasEgg ? EggImageAddress : "EggNest";
    public string ButtonLocalizationKey => Level != 0 ? WarmEggLocalizationKey : BuyEggLocalizationKey;
    public string TicketMicroIcon => TicketName.Length == 0 ? "" : "Micro" + TicketName;
    public long TicketsHeld => Held(TicketName);
    public long EggPurchaseTicketsHeld => Held(EggPurchaseTicket);
    public long EggWarmingsTicketsHeld => Held(EggWarmingTicket);
    public bool CanPressButton => !IsDoingRequest && TicketCost != 0;

    public bool CanPressButtonAndAfford => CanPressButton && TicketsHeld >= TicketCost;

    public static int HighestLevel => 3;
    public float Warmth => (float)Level / HighestLevel;

    /// <summary>The key of the line about the egg's state.</summary>
    public string StateKey => HasGuest ? "EggHatched" : HasStayed ? "EggStayed" : "EggState" + Math.Clamp(Level, 0, HighestLevel);

    public void Initialize(string egg, EggSpecialSettings settings, SpecialViewModel? screen)
    {
        specialViewModel = screen;
        (EggGachaName, BuyEggLocalizationKey, WarmEggLocalizationKey) = (egg, settings.BuyEggLocalizationKey, settings.WarmEggLocalizationKey);
        (EggPurchaseTicket, EggWarmingTicket, buttonPressDelaySeconds) = (settings.EggPurchaseTicket,
            settings.EggWarmingTicket, settings.ButtonPressDelaySeconds);
        Initialize(settings.ShopName);
        OnPropertyChanged(nameof(ButtonLocalizationKey));
        IsInitialized = false;
        // All pictures are loaded first, so that the nest is never empty while one arrives.
        foreach (var picture in new[] { "EggNest", "EggR", "EggSR", "EggSSR" })
            LoadAssetAsset<Sprite>(picture, null);
        specialsService.OnSpecialsUpdated += LookAgain;
        DoRequestAsync(status: true).Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        specialsService.OnSpecialsUpdated -= LookAgain;
    }

    public void DoSpin() => DoRequestAsync(status: false).Forget();

    /// <param name="status">Only asks for the egg's state.</param>
    /// <param name="isQuiet">Says nothing about errors.</param>
    public async Task DoRequestAsync(bool status, bool isQuiet = false)
    {
        if (IsDoingRequest)
            return;
        if (!status && TicketsHeld < TicketCost)
        {
            var key = "NotEnoughCurrency" + TicketName;
            await popupFactory.ShowWarningPopupOnTopAsync(key + "Title", key + "Error", key + "Confirm");
            return;
        }

        IsDoingRequest = true;
        try
        {
            // What hatches is told together with its rewards, not while it still stirs.
            using var held = viewMessenger.HoldBack(NotificationOverlayType.ServerNotification);
            var response = await AskAsync(status, isQuiet ? ResponseHandling.None : status ? ResponseHandling.ShowError : NetworkService.BLOCK_AND_SHOW_ERROR);
            var isPress = !status && response is not null;
            // Also after a press: if only the answer was lost, the next press has another price.
            response ??= await AskAsync(status: true, ResponseHandling.None);
            if (response is null)
                return;
            // What hatches opens before the player is somewhere else. Any press skips the wait.
            using var wait = response.Payout is null ? null : Events.Blocks.Block(nameof(HasGuest));
            if (isPress && HasEgg && response.Level <= Level)
            {
                IsStirring = false;
                IsStirring = true;
                await WatchAsync(SecondsOfStirring);
            }
            TakeIn(response, isPress);
            if (response.Payout is { } payout)
                await ShowGuestAsync(payout);
            else if (isPress)
                await Wait.Seconds(buttonPressDelaySeconds);
        }
        finally
        {
            IsDoingRequest = false;
        }
        if (!CanPressButtonAndAfford)
        {
            specialsService.RemoveNotification(EggGachaName);
            specialViewModel?.RefreshSpecialsList();
        }
        IsInitialized = true;
    }

    public override void Receive(OwnedChangedMessage message)
    {
        base.Receive(message);
        OnPropertyChanged(nameof(TicketsHeld));
        OnPropertyChanged(nameof(EggPurchaseTicketsHeld));
        OnPropertyChanged(nameof(EggWarmingsTicketsHeld));
        OnPropertyChanged(nameof(CanPressButtonAndAfford));
    }

    protected override async Task UpdateAsync(string shopUpdated)
    {
        await base.UpdateAsync(shopUpdated);
        ExchangeShopReady = true;
        OnPropertyChanged(nameof(CanPressButton));
        OnPropertyChanged(nameof(CanPressButtonAndAfford));
    }

    /// <summary>The list also comes anew after a lost answer: the server may have warmed the egg all the same.</summary>
    private void LookAgain() => DoRequestAsync(status: true, isQuiet: true).Forget();

    private Task<ImprovingEggResponse?> AskAsync(bool status, ResponseHandling handling) =>
        networkService.Do(new ImprovingEggRequest { Name = EggGachaName, Status = status, StepForward = !status })
            .ResponseHandling(handling).FetchGoodAsync<ImprovingEggResponse>();

    private void TakeIn(ImprovingEggResponse response, bool isPress)
    {
        TicketName = response.NextTicketName ?? TicketName;
        TicketCost = response.NextTicketCount != 0 ? response.NextTicketCount : TicketCost;
        var old = Level;
        Level = response.Level;
        HasStayed = isPress && old != 0 && Level == old;
        if (isPress && old != 0 && Level == 0)
            SendMessage(new LifetimeAchievementClientHandlingMessage { Tasks = new() { [LifetimeMissionTask.OwnGuardianSpirits] = 1 } });
        // Switched off first, so that each new level plays the effect again.
        ShowPurchaseParticle = false;
        ShowPurchaseParticle = isPress && Level != old;
    }

    private async Task ShowGuestAsync(PackagePayout hatched)
    {
        GuestPicture = PackageItemDataContentProvider.ProcessPackagePayout(hatched, catalogue).FirstOrDefault()?.Icon ?? "";
        HasGuest = GuestPicture.Length > 0;
        await WatchAsync(SecondsInSight);
        await RewardsLootView.ShowAsync(popupFactory, hatched);
        HasGuest = false;
    }

    private static async Task WatchAsync(double seconds)
    {
        var (time, events) = (Host.Current.Time, Events);
        var end = time.Seconds + seconds;
        await Wait.Until(() => events.HasRefused || time.Seconds >= end);
    }

    private long Held(string ticket) => ticket.Length == 0 ? 0 : inventory.GetAmount(InventoryCategory.Tickets, ticket);
}
