using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One shop: its trades, and what the player can pay with.</summary>
public partial class GenericExchangeShopViewModel(ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    [ObservableProperty] private string shopName = "";
    [ObservableProperty] private CurrencyCost? mainCurrencyCost;
    [ObservableProperty] private List<CurrencyCost>? currencies;
    [ObservableProperty] private Task<List<ShopTradeDetails>?>? shopTradesAsync;
    [ObservableProperty] private List<string>? assetTemplates;
    [ObservableProperty] private long refresh;
    [ObservableProperty] private bool isUpdating;
    private TaskCompletionSource<List<ShopTradeDetails>?>? pending;

    protected ExchangeShopService ExchangeShopService { get; } = exchangeShopService;
    protected PlayerProfile Player { get; } = player;
    protected ILogger Logger { get; } = logger;
    protected List<ShopTradeDetails>? Trades { get; private set; }

    /// <summary>The thing that the player is looking for. Every trade that gives it is marked.</summary>
    public string? Sought { get; set; }

    /// <summary>The trades whose currencies are shown above.</summary>
    protected virtual List<ShopTradeDetails>? ShownTrades => Trades;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register(this);
    }

    /// <summary>Loads a shop. Can be called again for another one.</summary>
    public virtual void Initialize(string name)
    {
        if (ShopName.Length > 0)
            ExchangeShopService.RemoveListener(ShopName, OnShopUpdated);
        ShopName = name;
        pending = new();
        ShopTradesAsync = pending.Task;
        ExchangeShopService.AddShopListenerAsync(name, OnShopUpdated);
    }

    public override void OnExited()
    {
        base.OnExited();
        ExchangeShopService.RemoveListener(ShopName, OnShopUpdated);
    }

    public virtual void Receive(OwnedChangedMessage message)
    {
        if (IsUpdating || Trades is not { Count: > 0 })
            return;
        ShowCurrencies();
        Trades.ForEach(static x => x.RefreshPrice());
    }

    protected virtual async Task UpdateAsync(string shopUpdated)
    {
        if (shopUpdated.Length == 0)
        {
            pending?.TrySetResult(null);
            return;
        }
        if (shopUpdated != ShopName)
            return;
        IsUpdating = true;
        try
        {
            var trades = await ExchangeShopService.GetShopTradeDetails(shopUpdated, false);
            // The player may have opened another shop meanwhile.
            if (shopUpdated != ShopName)
                return;
            foreach (var trade in trades ?? [])
                trade.IsSought = GivesSought(trade);
            Trades = trades;
            AssetTemplates = [.. (trades ?? []).Select(ShopTemplates.AddressOf).Where(static x => x.Length > 0).Distinct()];
            ShowCurrencies();
            Refresh = ExchangeShopService.Refresh;
            if (pending?.TrySetResult(trades) != true)
                ShopTradesAsync = Task.FromResult(trades);
        }
        catch (Exception e)
        {
            Logger.LogException(e);
            pending?.TrySetResult(null);
        }
        finally
        {
            IsUpdating = false;
        }
    }

    /// <summary>Finds the first of these shops that sells what the player is looking for.</summary>
    public async Task<string?> FindShopOfSoughtAsync(IEnumerable<string> shops)
    {
        foreach (var shop in shops)
        {
            if (await ExchangeShopService.GetShopTradeDetails(shop, false) is { } trades && trades.Exists(GivesSought))
                return shop;
        }
        return null;
    }

    private bool GivesSought(ShopTradeDetails trade) => Sought is not null && ExchangeShopService.Gives(trade, Sought);

    private void OnShopUpdated(string shop) => UpdateAsync(shop).Forget();

    protected void ShowCurrencies()
    {
        Currencies = ExchangeShopService.GetShopCurrencyCost(ShownTrades);
        MainCurrencyCost = Currencies?.FirstOrDefault();
    }
}

/// <summary>Names of the cells for trades that look different.</summary>
internal static class ShopTemplates
{
    public static string AddressOf(ShopTradeDetails? trade) => trade?.Client.Template is { Length: > 0 } name && name != "Base" ? "Shops/" + name : "";
}

internal static class TradesBesideLists
{
    /// <summary>Closes what stands beside a list in a wide window: it was chosen from what the list no longer shows.</summary>
    public static void CloseTradeBeside(this PopupFactory popups, IVisualCanvasBase list)
    {
        if (ReferenceEquals(popups.ListPopup, list))
            popups.CloseEveryPopupUntil(x => ReferenceEquals(x.Popup, list)).Forget();
    }
}

/// <remarks>User objects: the shop's name, or true if the player is looking for a thing that is sold here.</remarks>
public abstract class ExchangeShopViewBase<T> : UICanvasComponentView<T> where T : GenericExchangeShopViewModel
{
    [Inject] private SoughtThing search = null!;
    [Inject] private PopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected virtual string DefaultShop => "";

    protected override void OnViewInitialize(object?[]? userObjects) => Open(GetUserStringOrDefault(userObjects, 0, DefaultShop)!, userObjects);

    protected override void OnViewReload(object?[]? userObjects) => Open(GetUserStringOrDefault(userObjects, 0, ViewModel.ShopName)!, userObjects);

    /// <summary>Opens the tab that sells what the player is looking for, if it isn't the open one.</summary>
    protected virtual Task TurnToSoughtAsync() => Task.CompletedTask;

    /// <summary>For another tab.</summary>
    protected void CloseTradeBeside() => popups.CloseTradeBeside(this);

    private void Open(string shop, object?[]? userObjects)
    {
        ViewModel.Sought = GetUserObjectOrDefault<bool>(userObjects, 0) ? search.Take() : null;
        ViewModel.Initialize(shop);
        if (ViewModel.Sought is not null)
            TurnToSoughtAsync().Forget();
    }
}

/// <summary>Several shops with a tab for each. The tabs are named after their shops.</summary>
public abstract class ShopTabsView : ExchangeShopViewBase<GenericExchangeShopViewModel>
{
    [Authored] private TabGroupSelection? tabs;

    [Wired]
    public void ShowShop(Tab tab)
    {
        if (ViewModel.ShopName.Length == 0 || ViewModel.ShopName == tab.SceneObject.Name)
            return;
        ViewModel.Initialize(tab.SceneObject.Name);
        CloseTradeBeside();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        SelectTab(ViewModel.ShopName);
    }

    protected override void OnViewReload(object?[]? userObjects)
    {
        base.OnViewReload(userObjects);
        SelectTab(ViewModel.ShopName);
    }

    protected override async Task TurnToSoughtAsync()
    {
        await ViewModel.ShopTradesAsync!;
        if (tabs is not null && await ViewModel.FindShopOfSoughtAsync(tabs.GetComponentsInChildren<Tab>().Select(static x => x.SceneObject.Name)) is { } shop && !IsDestroyed)
            SelectTab(shop);
    }

    private void SelectTab(string shop) => tabs?.Select(tabs.Find(x => x.SceneObject.Name == shop));
}

public sealed class ExchangeShopView : ShopTabsView
{
    protected override string DefaultShop => ExchangeShopService.PremiumExchangeShop;
}

/// <summary>The shops for the currencies of both arenas.</summary>
public sealed class ArenaExchangeShopView : ShopTabsView
{
    protected override string DefaultShop => "ArenaExchangeShop";
}

public sealed class GuildExchangeShopView : ExchangeShopViewBase<GenericExchangeShopViewModel>
{
    protected override string DefaultShop => "GuildExchange";
}
