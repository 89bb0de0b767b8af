using Brindle;
using Nightlore.Engine;

namespace Nightlore;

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
