using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Shops", "Screens")]
public sealed class ShopsPage() : ScreenPage("Shop");

[Gallery("Chest", "Screens")]
public sealed class ChestPage() : ScreenPage("Chest", _ => ["SuitCaseSSR"]);

[Gallery("ChestContents", "Screens")]
public sealed class ChestContentsPage() : ScreenPage("ChestContents", _ => ["Chest"]);

[Gallery("AccessoryInfo", "Screens")]
public sealed class AccessoryInfoPage() : ScreenPage(
    "AccessoryInfo", x => [new MainAccessoryInstanceDetails(27, null, x.Resolve<INLInventoryProvider>().GetAccessories().First(),
        x.Resolve<IModelMultiContainerProvider>()), true]);

[Gallery("SellAccessory", "Screens")]
public sealed class SellAccessoryPage() : ScreenPage(
    "SellAccessory",
    x => [new MainAccessoryInstanceDetails(27, null, x.Resolve<INLInventoryProvider>().GetAccessories().First(), x.Resolve<IModelMultiContainerProvider>())]);

[Gallery("ShopTrade", "Screens")]
public sealed class ShopTradePage() : ScreenPage("ShopTrade", x => [new ShopTradeDetails(x.Resolve<ExchangeShopService>(), Suitcase)
{
    Icon = new() { Chests = new() { ["SuitCaseSR"] = 1 } }, CostIcon = new() { Currency = new() { [Constants.FSTONES] = 100 } },
}])
{
    internal static ShopTradeClient Suitcase => new()
    {
        Shop = ExchangeShopService.PremiumExchangeShop, Name = "SuitCaseSRName", Item = "GoodsSuitCaseSR1", Cost = "PriceStones100", Max = 5,
        BonusThreshold = 10, BonusPackage = "GoodsSuitCaseSSR1",
        PackRandomChoices = new() { ["GoodsExpSeed20"] = 60, ["GoodsPotentialDrinkB2"] = 30, ["GoodsHammerSR1"] = 10 },
    };
}

[Gallery("ShopGoods", "Screens")]
public sealed class ShopGoodsPage() : ScreenPage("ShopGoods", x => [new ShopTradeDetails(x.Resolve<ExchangeShopService>(), ShopTradePage.Suitcase)
{
    Icon = new() { Chests = new() { ["SuitCaseSR"] = 1 } }, CostIcon = new() { Currency = new() { [Constants.FSTONES] = 100 } },
}]);

[Gallery("LuckyOffer", "Screens")]
public sealed class LuckyOfferPage() : ScreenPage("LuckyOffer", x => [new ShopTradeDetails(x.Resolve<ExchangeShopService>(), ShopTradePage.Suitcase)]);

[Gallery("ShopAlchemy", "Screens")]
public sealed class ShopAlchemyPage() : ScreenPage("ShopAlchemy")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var shop = services.Resolve<ExchangeShopService>();
        await shop.InitializeAlchemyShopAsync();
        await shop.InitializeAlchemyCountAsync(forced: true);
        return [new AlchemyTradeDetails(shop, new() { Name = "AlchemyName", Template = ExchangeShopService.AlchemyTradeTemplate })];
    }
}
