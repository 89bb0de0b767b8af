using Brindle;
using Nightlore.Engine;

namespace Nightlore;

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
        if (tabs is not null
            && await ViewModel.FindShopOfSoughtAsync(tabs.GetComponentsInChildren<Tab>().Select(static x => x.SceneObject.Name)) is { } shop && !IsDestroyed)
        {
            SelectTab(shop);
        }
    }

    private void SelectTab(string shop) => tabs?.Select(tabs.Find(x => x.SceneObject.Name == shop));
}
