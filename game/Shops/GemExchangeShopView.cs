using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sells gems for splinters, with one entry for each family of gems.</summary>
public sealed partial class GemExchangeShopViewModel(ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger, IPopupFactory popupFactory)
    : GenericExchangeShopViewModel(exchangeShopService, player, logger)
{
    [ObservableProperty] private List<ShopTradeDetails> families = [];

    public void OnSelected(int index)
    {
        if (Families.ElementAtOrDefault(index) is { } family)
            GemSelectionExchangeShopView.Show(popupFactory, ShopName, family);
    }

    protected override async Task UpdateAsync(string shopUpdated)
    {
        await base.UpdateAsync(shopUpdated);
        Families = [.. (Trades ?? []).Where(static x => Gem.GetGemLevel(x.Item) == 1)];
    }
}

/// <remarks>User object: the shop's name.</remarks>
public sealed class GemExchangeShopView : ExchangeShopViewBase<GemExchangeShopViewModel>
{
    protected override string DefaultShop => "GemExchangeShop";

    [Wired]
    public void OnSelected(int index) => ViewModel.OnSelected(index);
}

/// <remarks>User objects: the shop's name, the family, and its first trade.</remarks>
public sealed class GemSelectionExchangeShopView : ShopTradeViewBase<GemSelectionExchangeShopViewModel>
{
    public static void Show(IPopupFactory popupFactory, string shopName, ShopTradeDetails family) =>
        popupFactory.ShowPopupOnTopAsync<GemSelectionExchangeShopView>(shopName, Gem.ParseGemFamilyLevel(family.Item).Family, family).Forget();

    [Wired]
    public void OnSelected(int index) => ViewModel.OnSelected(index);

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0, "GemExchangeShop")!, GetUserStringOrDefault(userObjects, 1, "GemEmber")!,
            GetUserObjectOrDefault<ShopTradeDetails>(userObjects, 2));
}
