using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens the dialog of a trade.</summary>
public interface IShowTrades
{
    /// <param name="warningKey">The key of a text to read before.</param>
    void ShowShopTrade(ShopTradeDetails trade, string warningKey = "");
}

/// <summary>Scrolls once to what the player is looking for, after the list has loaded.</summary>
internal sealed class SoughtTrade
{
    private string? shown;

    public void BringIntoView(IList<ShopTradeDetails>? trades, IContentLayout? layout)
    {
        if (trades?.FirstOrDefault(static x => x.IsSought) is not { } trade || trade.NameKey == shown || layout is not VirtualLayout list)
            return;
        shown = trade.NameKey;
        RevealAsync(list, trade).Forget();
    }

    /// <summary>Scrolls to the trade, and puts the keyboard's ring there. The list knows the position one frame later.</summary>
    private static async Task RevealAsync(VirtualLayout list, ShopTradeDetails trade)
    {
        await Wait.Frames(2);
        if (list.IsDestroyed || list.FindCell(trade) is not { } cell)
            return;
        list.GetComponentInParent<ScrollViewBase>()?.Reveal(cell);
        if (list.Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.WalkTo(cell.SceneObject);
    }
}

/// <summary>Explains which rank an accessory needs, if the player's is too low.</summary>
internal sealed class RankLockedTooltip(IPopupFactory popupFactory, PlayerProfile player)
{
    public const string UsualKey = "UI/AccessoryRankTooltip";
    private const float Seconds = 2;
    private UICanvasTooltip? tooltip;

    /// <summary>Shows the explanation; returns false if the rank is high enough.</summary>
    public bool Show(ShopTradeDetails trade, string key = UsualKey)
    {
        if (!trade.LockedByRank)
            return false;
        if (tooltip == null)
            tooltip = popupFactory.InstantiateTooltip();
        tooltip.AddText(key, [trade.PlayerRankLock, player.Rank]);
        tooltip.ShowAsChildOfButtonUnderTouch();
        tooltip.StartDestroyTimer(Seconds);
        return true;
    }
}

/// <summary>The cell of a trade. Some cells let the player choose the amount and trade without a dialog.</summary>
public class ShopTradeElement : ListElementT<ShopTradeDetails>
{
    private const string Question = "PremiumShopConfirmation";

    /// <summary>The key of a text that the dialog shows above its button.</summary>
    [Authored] private string warningKey = "";

    public bool CanTrade => Item?.CanTrade == true;
    public bool CanIncrease => Item?.CanIncrease == true;
    public bool CanDecrease => Item?.CanDecrease == true;

    /// <summary>The price of the chosen amount.</summary>
    public CurrencyCost? Total => Item?.Costs.LastOrDefault();

    protected GenericExchangeShopListContentProvider? Shop => ContentProvider as GenericExchangeShopListContentProvider;

    [Wired]
    public void ShowShopTrade() => ShowShopTrade(warningKey);

    public void ShowShopTrade(string warningKey)
    {
        if (Item is not null)
            (ContentProvider as IShowTrades)?.ShowShopTrade(Item, warningKey);
    }

    /// <summary>Explains the goods, for the amount chosen in this cell.</summary>
    [Wired]
    public void ShowShopTradeVariant()
    {
        if (Item is not null)
            Shop?.ShowShopTradeVariant(Item);
    }

    [Wired]
    public void Increase() => ChangeAmount(static (service, trade) => service.Increase(trade));

    [Wired]
    public void Decrease() => ChangeAmount(static (_, trade) => ExchangeShopService.Decrease(trade));

    /// <summary>Asks, then makes the trade.</summary>
    [Wired]
    public void ShowConfirmation() => ConfirmAndTradeAsync().Forget();

    public override void OnUpdated()
    {
        base.OnUpdated();
        Notify();
    }

    private async Task ConfirmAndTradeAsync()
    {
        if (Item is not { } trade || Shop is not { } shop || !CanTrade || !await shop.ShowConfirmationAsync(Question, trade))
            return;
        await trade.TradeAsync();
        ExchangeShopService.ResetAmount(trade);
        Notify();
    }

    private void ChangeAmount(Func<ExchangeShopService, ShopTradeDetails, bool> change)
    {
        if (Item is { } trade && Shop is { } shop && change(shop.ExchangeShopService, trade))
            Notify();
    }

    private void Notify()
    {
        OnPropertyChanged(nameof(CanTrade));
        OnPropertyChanged(nameof(CanIncrease));
        OnPropertyChanged(nameof(CanDecrease));
        OnPropertyChanged(nameof(Total));
    }
}

/// <summary>The currencies that the player can pay with, in the order of the screen. Those without a fixed place come first.</summary>
[DefaultListElement(typeof(InventoryCurrencyElement))]
public sealed class InventoryCurrenciesProvider : ListModelContentProvider<CurrencyCost>
{
    [Authored] private List<string> currencyPriority = [];

    protected override void OnPropertyChanged(IList<CurrencyCost>? value) =>
        base.OnPropertyChanged(value is null ? null : [.. value.OrderBy(x => currencyPriority.IndexOf(x.Name))]);
}

public sealed class InventoryCurrencyElement : ListElementT<CurrencyCost>
{
    public bool IsStones => Item?.Name is Duskmere.Constants.FSTONES or Duskmere.Constants.PSTONES or Duskmere.Constants.TOTAL_STONES;

    public override void OnUpdated() => OnPropertyChanged(nameof(IsStones));
}
