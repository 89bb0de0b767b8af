using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The page of one banner. It sends the player's wishes to the summon screen as messages.</summary>
public sealed class BannerDetailsCarouselElement : CarouselDetailsElement
{
    [Authored] private string summonRateContentTitle = "DisclaimerTitle";
    [Authored] private string summonRateContentMessage = "SummonDisclaimerContent";
    [Authored] private string summonConfirmationTitle = "SummonConfirmationTitle";
    [Authored] private string summonConfirmationMessage = "SummonConfirmationMessage";

    /// <summary>The key of a warning. If it is set, the question before a summon can't be switched off.</summary>
    [Authored] private string? summonConfirmationWarning;
    [Authored] private SwitchToggle? ticketsToggle;

    /// <summary>The switch for tickets, which all pages share.</summary>
    [Authored] private PropertyBindingReference<bool> useTicketsBinding = new();

    [Inject] private PopupNavigation navigation = null!;
    private IMessenger messenger = null!;
    private bool useTickets;
    private bool limitSpinFinished;

    public BannerDetails? BannerDetails => Details as BannerDetails;

    public bool UseTickets
    {
        get => useTickets;
        set
        {
            if (!SetProperty(ref useTickets, value))
                return;
            OnPropertyChanged(nameof(PaysWithTickets));
            OnPropertyChanged(nameof(PaysWithCurrency));
        }
    }

    public bool IsLimitSpinFinished
    {
        get => limitSpinFinished;
        private set
        {
            if (SetProperty(ref limitSpinFinished, value))
                OnPropertyChanged(nameof(CanSpin));
        }
    }

    public bool PaysWithTickets => UseTickets && BannerDetails is { CanUseTickets: true };
    public bool PaysWithCurrency => BannerDetails is { HasVIPGoal: false } && !PaysWithTickets;
    public bool FreeGiftChestNotificationBubble => BannerDetails?.FreeChestNotificationBubble ?? false;
    public bool CanSpin => !IsLimitSpinFinished && BaseSpinGoalReached;
    public float BaseSpinVIPGoal => BannerDetails?.BaseSpinVIPGoal ?? 0;
    public float BaseSpinGoalVIPProgress => BannerDetails?.BaseSpinGoalVIPProgress ?? 0;
    public float BaseSpinVIPGoalProgressPercent => BannerDetails?.BaseSpinVIPGoalProgressPercent ?? 0;
    public bool BaseSpinGoalReached => BannerDetails?.BaseSpinGoalReached ?? false;

    /// <summary>The user objects of the popup with the odds.</summary>
    public object?[] RatesUserObject => [BannerDetails, summonRateContentTitle, summonRateContentMessage];

    /// <summary>The route to which the shop's button leads.</summary>
    public object[] ExchangeShopUserObject => ["Shop?"];

    [Inject]
    public void Constructor(IMessenger hub) => messenger = hub;

    [Wired]
    public void OnSummon(int spinIndex) => Summon(spinIndex, withTickets: false);

    [Wired]
    public void OnSummonTickets(int spinIndex) => Summon(spinIndex, withTickets: true);

    [Wired]
    public void OnClaim()
    {
        if (BannerDetails is { Name: { } name })
            messenger.Send(new ClaimBannerFreePackageMessage(name, RefreshContentProvider));
    }

    [Wired]
    public void ToggleTickets()
    {
        UseTickets = !UseTickets;
        messenger.Send(new SummonSettingsMessage(UseTickets));
    }

    [Wired]
    public void DoOpenFeaturedPopup()
    {
        if (BannerDetails is { } banner)
            (ContentProvider as BannerCarouselProvider)?.OpenFeaturedPopup(banner.AllSSR);
    }

    [Wired]
    public void OpenShop() => navigation.LeadAsync((string)ExchangeShopUserObject[0]).Forget();

    /// <summary>Updates the page from its banner.</summary>
    [Wired]
    public void Refresh() => Details = BannerDetails?.Refresh();

    [Wired]
    public void RefreshContentProvider() => ContentProvider?.Refresh();

    public void OnSummonFinished(bool isLimitSpinFinished)
    {
        IsLimitSpinFinished = isLimitSpinFinished;
        RefreshContentProvider();
    }

    protected override void OnDetailsChanged()
    {
        OnPropertyChanged(nameof(FreeGiftChestNotificationBubble));
        OnPropertyChanged(nameof(CanSpin));
        OnPropertyChanged(nameof(BannerDetails));
        OnPropertyChanged(nameof(BaseSpinVIPGoal));
        OnPropertyChanged(nameof(BaseSpinGoalVIPProgress));
        OnPropertyChanged(nameof(BaseSpinVIPGoalProgressPercent));
        OnPropertyChanged(nameof(BaseSpinGoalReached));
        OnPropertyChanged(nameof(PaysWithTickets));
        OnPropertyChanged(nameof(PaysWithCurrency));
        OnPropertyChanged(nameof(RatesUserObject));
    }

    protected override void OnAwake()
    {
        base.OnAwake();
        useTicketsBinding.Bind(this, FollowSetting);
    }

    protected override void OnBindingDestroyed()
    {
        useTicketsBinding.Unbind(FollowSetting);
        base.OnBindingDestroyed();
    }

    private void FollowSetting(bool value)
    {
        UseTickets = value;
        ticketsToggle?.SetToggleStart(value);
    }

    private void Summon(int spinIndex, bool withTickets)
    {
        if (BannerDetails is { } banner && banner.Spins?.ElementAtOrDefault(spinIndex) is { } spin)
            messenger.Send(new SummonMessage(banner, spinIndex, spin, OnSummonFinished, withTickets, summonConfirmationTitle,
                summonConfirmationMessage, summonConfirmationWarning));
    }
}
