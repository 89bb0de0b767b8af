using Nightlore.Engine;

namespace Nightlore;

/// <summary>The cell that turns stones into gold.</summary>
public sealed class AlchemyTradeElement : ShopTradeElement
{
    private const float SecondsBetweenLooks = 1;
    private float elapsed;

    public CurrencyCost? Cost => Shop?.ExchangeShopService.GetAlchemyCost(1);
    public CurrencyCost? Reward => Shop?.ExchangeShopService.GetAlchemyReward(1);
    public int Limit => Item?.Limit ?? 0;
    public bool ReachedLimit => Limit == 0;
    public bool IsForSale => !ReachedLimit;

    public override void OnUpdated()
    {
        base.OnUpdated();
        OnPropertyChanged(nameof(Cost));
        OnPropertyChanged(nameof(Reward));
        OnPropertyChanged(nameof(Limit));
        OnPropertyChanged(nameof(ReachedLimit));
        OnPropertyChanged(nameof(IsForSale));
    }

    /// <summary>Updates the cell when a new day allows new conversions.</summary>
    protected override void OnUpdate()
    {
        elapsed += Host.Time.Delta;
        if (elapsed < SecondsBetweenLooks)
            return;
        elapsed = 0;
        if (Shop is not { ExchangeShopService: { AlchemyNeedsRefresh: true } service } shop)
            return;
        service.RefreshAlchemy();
        shop.ContentLayout?.MarkForRebuild();
    }
}
