using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A list of trades. A press on one opens the dialog in which the player chooses the amount.</summary>
[DefaultListElement(typeof(ShopTradeElement))]
public sealed class GenericExchangeShopListContentProvider : ListContentProviderAsync<ShopTradeDetails>, IShowTrades
{
    [Authored] private bool m_DisplayTooltipIfRankLocked;
    [Authored] private string m_RankLockedTooltipKey = RankLockedTooltip.UsualKey;
    private readonly SoughtTrade sought = new();
    private IPopupFactory popupFactory = null!;
    private RankLockedTooltip rankLocked = null!;
    [Inject] private ILocalization localization = null!;
    [Inject] private IModelMultiContainerProvider catalogue = null!;

    public ExchangeShopService ExchangeShopService { get; private set; } = null!;

    [Inject]
    public void Construct(ExchangeShopService service, IPopupFactory popups, PlayerProfile player) =>
        (ExchangeShopService, popupFactory, rankLocked) = (service, popups, new(popups, player));

    public void ShowShopTrade(ShopTradeDetails trade, string warningKey = "")
    {
        if (trade is AlchemyTradeDetails)
            ShopTradeAlchemyView.Show(popupFactory, trade);
        else if (!m_DisplayTooltipIfRankLocked || !rankLocked.Show(trade, m_RankLockedTooltipKey))
            ShopTradeView.Show(popupFactory, trade, warningKey);
    }

    public void ShowShopTradeVariant(ShopTradeDetails trade) => ShopTradeVariantView.Show(popupFactory, trade);

    /// <summary>Asks before a trade, naming what it gives and costs. Some goods come by the dozen.</summary>
    public Task<bool> ShowConfirmationAsync(string key, ShopTradeDetails trade)
    {
        var price = trade.Costs.LastOrDefault();
        var each = PackageItemDataContentProvider.ProcessPackagePayout(trade.Icon, catalogue) is [var goods] ? goods.Quantity : 1;
        return popupFactory.ShowConfirmationPopupOnTopAsync($"{key}Title", $"{key}Message", $"{key}TradeButton", $"{key}CancelButton",
            args: [NameOf(trade.NameKey), trade.Amount * each, price is null ? "" : NameOf(price.NameKey), price?.Cost ?? 0], kind: QuestionKind.Payment);
    }

    protected override void OnListChanged()
    {
        base.OnListChanged();
        sought.BringIntoView(List, ContentLayout);
    }

    private string NameOf(string key) => localization.GetLocalizedString(key, "UI") ?? "";

    protected override string GetTemplateKeyAt(int rowAt) => ShopTemplates.AddressOf(List?.ElementAtOrDefault(rowAt));
}
