/*
 * Defines gallery pages that hand fixed arguments to a screen: three pass a special's name after
 * waiting for the list, one passes a sample payout.
 */
using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A gallery page that opens a special by its name, once the server's list has loaded.</summary>
public abstract class SpecialScreenPage(string route, string special) : ScreenPage(route)
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        // Only the wait matters here. It also ends when the first load failed, and the name isn't
        // checked against the list, so the special may be missing.
        await services.Resolve<ISpecialsService>().SpecialsAsync();
        return [special];
    }
}

[Gallery("MaestroBonus", "Screens")]
public sealed class MaestroBonusPage() : SpecialScreenPage("MaestroBonus", "WishingBell");

[Gallery("MaestroRewards", "Screens")]
public sealed class MaestroRewardsPage() : SpecialScreenPage("MaestroRewards", "WishingBell");

[Gallery("AccessoryRates", "Screens")]
public sealed class AccessoryRatesPage() : SpecialScreenPage("AccessoryRates", "LuckyLantern");

/// <summary>
/// Derives from ScreenPage directly, since its arguments don't depend on the list of specials.
/// </summary>
[Gallery("RewardPreview", "Screens")]
public sealed class RewardPreviewPage() : ScreenPage(
    "RewardPreview", _ => [new PackagePayout { Chests = new() { ["SuitCaseSSR"] = 1 }, Tickets = new() { ["Flower"] = 5 } },
        "ConsecutivePurchaseRewardPreview", new List<object?> { 3000L }]);
