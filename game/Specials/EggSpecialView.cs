using Nightlore.Engine;

namespace Nightlore;

/// <summary>Settings from the template of an egg's page.</summary>
public sealed record EggSpecialSettings(
    string BuyEggLocalizationKey, string WarmEggLocalizationKey, string ShopName, string EggPurchaseTicket,
    string EggWarmingTicket, float ButtonPressDelaySeconds);

public sealed class EggSpecialView : SpecialDetailsControllerBase<EggSpecialViewModel>
{
    [Authored] private string buyEggLocalizationKey = "BuyEggButton";
    [Authored] private string warmEggLocalizationKey = "WarmEggButton";
    [Authored] private string shopName = "EggExchange";
    [Authored] private string eggPurchaseTicket = "EggPurchaseTicket";
    [Authored] private string eggWarmingTicket = "EggWarmingTicket";
    [Authored] private float buttonPressDelaySeconds = 0.5f;

    [Wired]
    public void DoSpin() => ViewModel.DoSpin();

    protected override void OnSpecialDetailViewModelInitialized() =>
        ViewModel.Initialize(ItemName,
            new(buyEggLocalizationKey, warmEggLocalizationKey, shopName, eggPurchaseTicket, eggWarmingTicket, buttonPressDelaySeconds), SpecialViewModel);
}
