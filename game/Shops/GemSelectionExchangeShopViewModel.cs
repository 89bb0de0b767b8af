using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows all levels of one family of gems, and trades the chosen one.</summary>
public sealed partial class GemSelectionExchangeShopViewModel(
    ExchangeShopService exchangeShopService, IModelMultiContainerProvider catalogue, INLInventoryProvider inventory) : ShopTradeViewModel(exchangeShopService)
{
    /// <summary>The most gems that one trade takes.</summary>
    public const int MostAtOnce = 10;

    [ObservableProperty] private List<ShopTradeDetails> levels = [];
    [ObservableProperty] private int selectedIndex;
    private string shopName = "";
    private string family = "";

    /// <summary>The bonus that the chosen gem gives to a character who wears it.</summary>
    public GemDetails? ChosenGem => Trade is { Item: var name } && catalogue.Get<Gem>(name) is { } gem ? new(gem, catalogue.BattleStatsProvider) : null;

    /// <summary>Gems of the chosen level in the bag.</summary>
    public long GemsHeld => Trade is { Item: var name } ? inventory.GetAmount(InventoryCategory.FreeGems, name) : 0;

    public override bool CanIncrease => base.CanIncrease && Amount < MostAtOnce;

    public void Initialize(string shop, string ofFamily, ShopTradeDetails? first)
    {
        (shopName, family) = (shop, ofFamily);
        if (first is not null)
            Levels = [first];
        Initialize(first);
        ExchangeShopService.AddShopListenerAsync(shop, OnShopUpdated);
    }

    public override void OnExited()
    {
        base.OnExited();
        ExchangeShopService.RemoveListener(shopName, OnShopUpdated);
    }

    public void OnSelected(int index)
    {
        if (IsDoingRequest || Levels.ElementAtOrDefault(index) is not { } level)
            return;
        ExchangeShopService.ResetAmount(Trade);
        SelectedIndex = index;
        Initialize(level);
    }

    protected override void NotifyAll()
    {
        base.NotifyAll();
        OnPropertyChanged(nameof(ChosenGem));
        OnPropertyChanged(nameof(GemsHeld));
    }

    private void OnShopUpdated(string shop) => UpdateAsync(shop).Forget();

    /// <summary>Updates the trades, but keeps the chosen level and amount.</summary>
    private async Task UpdateAsync(string shop)
    {
        if (shop.Length == 0 || await ExchangeShopService.GetShopTradeDetails(shop, false) is not { } trades)
            return;
        Levels = [.. trades.Where(x => Gem.ParseGemFamilyLevel(x.Item).Family == family).OrderBy(static x => x.Client.Arrange)];
        if (Trade is null)
            OnSelected(SelectedIndex);
    }
}
