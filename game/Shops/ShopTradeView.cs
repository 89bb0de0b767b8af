using Brindle;
using Nightlore.Engine;

namespace Nightlore;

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

public sealed class ShopTradeView : ShopTradeViewBase<ShopTradeViewModel>
{
    public static void Show(IPopupFactory popupFactory, ShopTradeDetails trade, string warningKey = "") =>
        popupFactory.ShowPopupOnTopAsync<ShopTradeView>(trade, warningKey).Forget();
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
