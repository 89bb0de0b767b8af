using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the trade.</remarks>
public sealed class LuckyOfferView : UICanvasComponentView<LuckyOfferViewViewModel>
{
    private ShopTradeDetails? trade;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, ShopTradeDetails trade) => popupFactory.ShowPopupOnTopAsync<LuckyOfferView>(trade).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => trade = GetUserObjectOrDefault<ShopTradeDetails>(userObjects, 0);

    /// <summary>Loads everything before the popup appears.</summary>
    protected override Task OnFetchViewDataAsync() => trade is null ? Task.CompletedTask : ViewModel.InitializeTradeDetailsAsync(trade);
}
