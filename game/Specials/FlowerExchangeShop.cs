using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A shop for several kinds of flowers, with a tab for each.</summary>
public sealed class FlowerExchangeShop : SpecialDetailsControllerBase<FlowerExchangeShoViewModel>
{
    [Authored] private string startingCurrency = FlowerExchangeShoViewModel.Flower;
    [Authored] private TabGroupSelection TabsGroupSelection = null!;

    [Wired]
    public void SetCurrency(Tab tab)
    {
        ViewModel.SetCurrency(tab.SceneObject.Name);
        GetComponentInParent<SpecialView>()?.CloseTradeBeside();
    }

    public void SetCurrency(string currency)
    {
        if (TabsGroupSelection.Find(x => x.SceneObject.Name.Equals(currency, StringComparison.OrdinalIgnoreCase)) is { } tab)
            TabsGroupSelection.Select(tab);
        ViewModel.SetCurrency(currency);
    }

    protected override void OnSpecialDetailViewModelInitialized()
    {
        ViewModel.Sought = SpecialViewModel?.Sought;
        ViewModel.Initialize(ItemName, startingCurrency, Stop);
        SelectFirstTabAsync().Forget();
    }

    /// <summary>Selects the first tab, or the one that sells what the player is looking for. Tabs appear with the page, trades later.</summary>
    private async Task SelectFirstTabAsync()
    {
        await Wait.Until(() => ViewModel.IsInitialized, DestroyToken);
        SetCurrency(ViewModel.SoughtCurrency ?? startingCurrency);
    }
}
