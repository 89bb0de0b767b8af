using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("ItemInfo", "Screens")]
public sealed class ItemInfoPage() : ScreenPage("ItemInfo", _ => [new PackageItemData { ItemName = "HammerSSR", Quantity = 2 }]);

[Gallery("BrushInfo", "Screens")]
public sealed class BrushInfoPage() : ScreenPage("BrushInfo", _ => [new PackageItemData { ItemName = "PCWesLastLamp", Quantity = 5 }]);

[Gallery("Notice", "Screens")]
public sealed class NoticePage() : ScreenPage("Notice", x => [new Notice("The soup is back", "We are as surprised as you are.", x.Resolve<ITimeService>().NowUTX + 90_000)]);

[Gallery("Rewards", "Screens")]
public sealed class RewardsScreenPage() : ScreenPage("Rewards", _ => [RewardsPageModel.OneOfEach()]);

[Gallery("LegalDocument", "Screens")]
public sealed class LegalDocumentPage() : ScreenPage("LegalDocument", _ => [LegalDocuments.TermsOfService]);

[Gallery("NewsItem", "Screens")]
public sealed class NewsItemPage() : ScreenPage("NewsItem", _ => [new NewsItemDetails(new() { Title = "UI/NewsLibrary", Textlong = "UI/NewsLibraryText" })]);
