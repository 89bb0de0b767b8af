using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>Chooses how often to make a trade, and makes it.</summary>
public partial class ShopTradeViewModel(ExchangeShopService exchangeShopService) : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    private const int ManySteps = 10;

    [ObservableProperty] private ShopTradeDetails? trade;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowWarning))] private string warningKey = "";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTrade), nameof(CanIncrease), nameof(CanDecrease), nameof(CanChooseMost))]
    private bool isDoingRequest;

    protected ExchangeShopService ExchangeShopService { get; } = exchangeShopService;

    public bool ShowWarning => WarningKey.Length > 0;
    public bool CanAfford => Trade?.CanTrade == true;
    public bool CanTrade => CanAfford && !IsDoingRequest;
    public virtual bool CanIncrease => !IsDoingRequest && Trade?.CanIncrease == true;
    public bool CanDecrease => !IsDoingRequest && Trade?.CanDecrease == true;

    /// <summary>Also for more than the player can pay for, which "Max" lowers.</summary>
    public bool CanChooseMost => CanIncrease || (CanDecrease && !CanAfford);
    public int Amount => Trade?.Amount ?? 0;
    public int Limit => Trade?.Limit ?? 0;

    /// <summary>The key of the description, which follows from the name of what the trade gives.</summary>
    public string? DescriptionKey =>
        Trade is { NameKey: var name } && name.EndsWith("Name", StringComparison.Ordinal) ? name[..^"Name".Length] + "Description" : null;
    public bool HasLimit => Trade?.HasLimit == true;

    /// <summary>Whether there is more to see: a chest's contents, or an accessory's stats.</summary>
    public bool CanLook => HasChest || Trade?.Icon is { Accessories.Count: > 0 } or { SubAccessories.Count: > 0 };
    public string LookKey => HasChest ? "UI/ShopInside" : "UI/ShopStats";
    private bool HasChest => Trade?.Icon is { Chests.Count: > 0 };
    public List<CurrencyCost> Costs => Trade?.Costs ?? [];

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register(this);
    }

    public void Initialize(ShopTradeDetails? of, string warning = "")
    {
        (Trade, WarningKey) = (of, warning);
        NotifyAll();
    }

    public override void OnExited()
    {
        base.OnExited();
        ExchangeShopService.ResetAmount(Trade);
    }

    public void Receive(OwnedChangedMessage message) => NotifyAll();

    public void Increase(int count = 1)
    {
        while (count-- > 0 && CanIncrease)
            ExchangeShopService.Increase(Trade!);
        NotifyAll();
    }

    public void Decrease(int count = 1)
    {
        while (count-- > 0 && CanDecrease)
            ExchangeShopService.Decrease(Trade!);
        NotifyAll();
    }

    public void IncreaseMany() => Increase(ManySteps);

    /// <summary>Chooses as many as the stock and the player's money allow.</summary>
    public void IncreaseToMost()
    {
        while (CanAfford && CanIncrease)
            ExchangeShopService.Increase(Trade!);
        while (!CanAfford && CanDecrease)
            ExchangeShopService.Decrease(Trade!);
        NotifyAll();
    }

    public void DecreaseMany() => Decrease(ManySteps);

    public async Task DoTradeAsync()
    {
        if (!CanTrade)
            return;
        IsDoingRequest = true;
        try
        {
            await Trade!.TradeAsync();
        }
        finally
        {
            ExchangeShopService.ResetAmount(Trade);
            IsDoingRequest = false;
            NotifyAll();
        }
    }

    public void ShowInfo() => ExchangeShopService.ShowInfo(Trade);

    protected virtual void NotifyAll()
    {
        foreach (var name in new[] { nameof(CanTrade), nameof(CanIncrease), nameof(CanDecrease), nameof(CanChooseMost), nameof(Amount), nameof(Limit),
            nameof(HasLimit), nameof(Costs), nameof(DescriptionKey), nameof(CanLook), nameof(LookKey) })
        {
            OnPropertyChanged(name);
        }
    }
}
