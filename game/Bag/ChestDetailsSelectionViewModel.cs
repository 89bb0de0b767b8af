using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>An album from which the player chooses one postcard. It works through a shop that takes the album as a ticket.</summary>
public sealed partial class ChestDetailsSelectionViewModel(INLInventoryProvider inventory, ExchangeShopService shops, ILogger logger) : VisualViewModelBase
{
    private const string Album = Constants.SELECT_POSTCARD_CHEST_A;

    [ObservableProperty] private Task<List<ShopTradeDetails>?>? shopTradesAsync;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanOpen))] private long quantityHeld;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanOpen))] private int selectedIndex = -1;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanOpen))] private bool isDoingRequest;
    private TaskCompletionSource<List<ShopTradeDetails>?> pending = new();
    private List<ShopTradeDetails>? shopTrades;

    public bool CanOpen => !IsDoingRequest && SelectedIndex >= 0 && QuantityHeld > 0;

    public void Initialize()
    {
        pending = new();
        ShopTradesAsync = pending.Task;
        CountPacks();
        shops.AddShopListenerAsync(Album, OnShopUpdated);
    }

    public override void OnExited()
    {
        base.OnExited();
        shops.RemoveListener(Album, OnShopUpdated);
    }

    public void Choose(int index, string warningKey)
    {
        if (QuantityHeld > 0)
            SelectedIndex = index;
        else
            SendMessage(new WarningNotificationMessage(warningKey));
    }

    public async Task DoTradeAsync()
    {
        if (!CanOpen || shopTrades?.ElementAtOrDefault(SelectedIndex) is not { } trade)
            return;
        IsDoingRequest = true;
        try
        {
            await shops.TradeAsync(trade);
        }
        finally
        {
            CountPacks();
            SelectedIndex = -1;
            IsDoingRequest = false;
        }
    }

    private void CountPacks() => QuantityHeld = inventory.GetAmount(InventoryCategory.Tickets, Constants.SELECT_POSTCARD_PACK);

    private void OnShopUpdated(string shop) => UpdateAsync(shop).Forget();

    private async Task UpdateAsync(string shop)
    {
        try
        {
            // A trade tells of itself before it has ended. Without an album the player can look at the postcards, but not take one.
            CountPacks();
            var trades = shop.Length == 0 ? null : await shops.GetShopTradeDetails(shop, filterUnavailableTrades: QuantityHeld > 0);
            shopTrades = trades;
            if (!pending.TrySetResult(trades))
                ShopTradesAsync = Task.FromResult(trades);
        }
        catch (Exception e)
        {
            logger.LogError(nameof(ChestDetailsSelectionViewModel), $"The album's pages could not be had: {e}");
            pending.TrySetResult(null);
        }
    }
}
