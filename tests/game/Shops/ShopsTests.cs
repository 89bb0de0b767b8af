using Brindle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Shops;

public sealed class ShopsTests
{
    [Fact]
    public void Chests_of_the_bag_are_opened_and_counted()
    {
        using var played = new PlayedScreen("Bag");
        var (scene, inventory) = (played.Scene, played.Get<INLInventoryProvider>());
        scene.Run(1);
        played.SavePicture("bag");
        scene.Click("0 Chest");
        played.Until(() => played.Popups.GetCurrentPopup() is ChestDetailsView);
        scene.Run(1);
        played.SavePicture("chest");
        var chest = played.Top<ChestDetailsView>().ViewModel;
        var held = inventory.GetAmount("Chests", chest.Name);
        Assert.Equal(held, chest.Quantity);
        scene.Click("Stepper/Less");
        scene.Click("Open");
        played.Until(() => played.Popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        played.SavePicture("chest-opened");
        Assert.Equal((1L, 1), (inventory.GetAmount("Chests", chest.Name), chest.Quantity));
        scene.Click("Close");
        scene.Run(1);
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void Three_trades_shrink_the_limit()
    {
        using var played = new PlayedScreen("Shops");
        var (scene, service) = (played.Scene, played.Get<ExchangeShopService>());
        played.Until(() => scene.Has("1 Trade"));
        scene.Run(1);
        played.SavePicture("shop");
        scene.Click("1 Trade");
        played.Until(() => played.Popups.GetCurrentPopup() is ShopTradeView);
        var trade = played.Top<ShopTradeView>().ViewModel.Trade!;
        var limit = trade.Limit;
        scene.Run(0.5);
        scene.Click("Stepper/More");
        scene.Click("Stepper/More");
        scene.Run(0.5);
        played.SavePicture("shop-trade");
        scene.Click("Panel/Trade");
        played.Until(() => played.Popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        scene.Click("Close");
        scene.Run(1);
        Assert.Equal((limit - 3, 1), (trade.Limit, trade.Amount));
        Assert.Equal(3, service.GetExistingTradeCount(trade.Client.Shop, trade.Client.Name));
        Assert.Empty(played.Complaints);
    }
}
