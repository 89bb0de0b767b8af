using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Chooses how often to make a trade, and makes it.</summary>
public partial class ShopTradeViewModel(ExchangeShopService exchangeShopService) : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    private const int ManySteps = 10;

    [ObservableProperty] private ShopTradeDetails? trade;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowWarning))] private string warningKey = "";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTrade), nameof(CanIncrease), nameof(CanDecrease), nameof(CanChooseMost))] private bool isDoingRequest;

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
    public string? DescriptionKey => Trade is { NameKey: var name } && name.EndsWith("Name", StringComparison.Ordinal) ? name[..^"Name".Length] + "Description" : null;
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
        foreach (var name in new[] { nameof(CanTrade), nameof(CanIncrease), nameof(CanDecrease), nameof(CanChooseMost), nameof(Amount), nameof(Limit), nameof(HasLimit), nameof(Costs), nameof(DescriptionKey), nameof(CanLook), nameof(LookKey) })
            OnPropertyChanged(name);
    }
}

/// <summary>The same for the trade of stones for gold.</summary>
public sealed class ShopTradeAlchemyViewModel(ExchangeShopService exchangeShopService) : ShopTradeViewModel(exchangeShopService)
{
    public CurrencyCost Reward => ExchangeShopService.GetAlchemyReward(Amount);

    protected override void NotifyAll()
    {
        base.NotifyAll();
        OnPropertyChanged(nameof(Reward));
    }
}

/// <remarks>User objects: the trade, and the key of a warning.</remarks>
public abstract class ShopTradeViewBase<T> : UICanvasComponentView<T> where T : ShopTradeViewModel
{
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IModelMultiContainerProvider catalogue = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void Look()
    {
        var goods = PackageItemDataContentProvider.ProcessPackagePayout(ViewModel.Trade?.Icon, catalogue).FirstOrDefault();
        if (goods is { CollectionName: InventoryCategory.Chests })
            InfoPopups.ShowChestViewOnly(goods, popupFactory);
        else
            InfoPopups.Show(goods, canSell: false, catalogue, popupFactory);
    }

    [Wired]
    public void More() => ViewModel.Increase();

    [Wired]
    public void MuchMore() => ViewModel.IncreaseMany();

    [Wired]
    public void Most() => ViewModel.IncreaseToMost();

    [Wired]
    public void Less() => ViewModel.Decrease();

    [Wired]
    public void MuchLess() => ViewModel.DecreaseMany();

    /// <summary>Makes the trade. The keyboard's focus moves back to the goods, so that one press too many doesn't buy again.</summary>
    [Wired]
    public void DoTrade()
    {
        Host.Part<EventSystem>().Focus.WalkInto(SceneObject);
        TradeAsync().Forget();
    }

    [Wired]
    public void ShowInfo() => ViewModel.ShowInfo();

    /// <summary>Closes after a free trade, so that one press too many doesn't pay for the next.</summary>
    private async Task TradeAsync()
    {
        var wasFree = IsFree;
        await ViewModel.DoTradeAsync();
        if (wasFree && !IsFree)
            await popupFactory.CloseThisPopupAsync(this);
    }

    private bool IsFree => ViewModel.Costs.TrueForAll(static x => x.Cost == 0);

    /// <summary>Puts the keyboard's focus on the goods; on "Trade" only if that is free.</summary>
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(GetUserObjectOrDefault<ShopTradeDetails>(userObjects, 0), GetUserStringOrDefault(userObjects, 1, "")!);
        foreach (var first in SceneObject.GetComponentsInChildren<FirstByTab>())
            first.Enabled = first.GetComponent<LaterByTab>() is not null == IsFree;
    }
}

public sealed class ShopTradeView : ShopTradeViewBase<ShopTradeViewModel>
{
    public static void Show(IPopupFactory popupFactory, ShopTradeDetails trade, string warningKey = "") => popupFactory.ShowPopupOnTopAsync<ShopTradeView>(trade, warningKey).Forget();
}

/// <summary>Explains the goods and trades them, but the amount is chosen in the shop's list behind it.</summary>
public sealed class ShopTradeVariantView : ShopTradeViewBase<ShopTradeViewModel>
{
    public static void Show(IPopupFactory popupFactory, ShopTradeDetails trade) => popupFactory.ShowPopupOnTopAsync<ShopTradeVariantView>(trade).Forget();
}

public sealed class ShopTradeAlchemyView : ShopTradeViewBase<ShopTradeAlchemyViewModel>
{
    public static void Show(IPopupFactory popupFactory, ShopTradeDetails trade) => popupFactory.ShowPopupOnTopAsync<ShopTradeAlchemyView>(trade).Forget();
}
