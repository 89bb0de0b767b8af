using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ForgeView : ExchangeShopViewBase<ForgeExchangeShopViewModel>
{
    [Authored] private TabGroupSelection? TabsGroupSelection;
    [Authored] private Tab? SRTab;

    protected override string DefaultShop => ExchangeShopService.AccessoryExchangeShop;

    /// <summary>Shows a rarity. The tabs are named after the rarities.</summary>
    [Wired]
    public void SetRarity(Tab tab)
    {
        ViewModel.SetRarity(tab.SceneObject.Name);
        CloseTradeBeside();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        SelectFirstTab();
        base.OnViewInitialize(userObjects);
    }

    protected override void OnViewReload(object?[]? userObjects)
    {
        SelectFirstTab();
        base.OnViewReload(userObjects);
    }

    protected override async Task TurnToSoughtAsync()
    {
        await ViewModel.ShopTradesAsync!;
        if (!IsDestroyed && ViewModel.RarityOfSought is { } rarity)
            TabsGroupSelection?.Select(TabsGroupSelection.Find(x => x.SceneObject.Name == $"{rarity}"));
    }

    /// <summary>The view model begins with the same rarity.</summary>
    private void SelectFirstTab()
    {
        if (ViewModel.Rank <= ForgeExchangeShopViewModel.LastRankForSR)
            TabsGroupSelection?.Select(SRTab);
    }
}

/// <summary>A list of trades that have been loaded already.</summary>
[DefaultListElement(typeof(ShopTradeElement))]
public sealed class ShopTradeList : ListModelContentProvider<ShopTradeDetails>, IShowTrades
{
    [Authored] private bool m_DisplayTooltipIfRankLocked;
    private readonly SoughtTrade sought = new();
    private IPopupFactory popupFactory = null!;
    private RankLockedTooltip rankLocked = null!;

    [Inject]
    public void Construct(IPopupFactory popups, PlayerProfile player) => (popupFactory, rankLocked) = (popups, new(popups, player));

    public void ShowShopTrade(ShopTradeDetails trade, string warningKey = "")
    {
        if (!m_DisplayTooltipIfRankLocked || !rankLocked.Show(trade))
            ShopTradeView.Show(popupFactory, trade, warningKey);
    }

    protected override void OnListChanged()
    {
        base.OnListChanged();
        sought.BringIntoView(List, ContentLayout);
    }
}
