using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("MaestroBonus", "Screens")]
public sealed class MaestroBonusPage() : ScreenPage("MaestroBonus", _ => ["WishingBell"]);

[Gallery("MaestroRewards", "Screens")]
public sealed class MaestroRewardsPage() : ScreenPage("MaestroRewards", _ => ["WishingBell"]);

[Gallery("AccessoryRates", "Screens")]
public sealed class AccessoryRatesPage() : ScreenPage("AccessoryRates", _ => ["LuckyLantern"]);

[Gallery("RewardPreview", "Screens")]
public sealed class RewardPreviewPage() : ScreenPage(
    "RewardPreview", _ => [new PackagePayout { Chests = new() { ["SuitCaseSSR"] = 1 }, Tickets = new() { ["Flower"] = 5 } }, "ConsecutivePurchaseRewardPreview", new List<object?> { 3000L }]);
