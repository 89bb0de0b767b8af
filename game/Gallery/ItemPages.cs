/*
 * Opens two item screens, each with one sample item as its only argument, built anew per opening.
 */
using Nightlore.Engine;

namespace Nightlore;

[Gallery("RewardInfo", "Screens")]
public sealed class RewardInfoPage() : ScreenPage("RewardInfo", _ => [new PackageItemData { ItemName = "HammerSSR", Quantity = 2 }]);

[Gallery("FindItem", "Screens")]
public sealed class FindItemPage() : ScreenPage(
    "FindItem", _ => [new PackageItemData { ItemName = "LimBreakFruit" }]);
