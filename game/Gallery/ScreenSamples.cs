using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("ItemInfo", "Screens")]
public sealed class ItemInfoPage() : ScreenPage("ItemInfo", _ => [new PackageItemData { ItemName = "HammerSSR", Quantity = 2 }]);

[Gallery("BrushInfo", "Screens")]
public sealed class BrushInfoPage() : ScreenPage("BrushInfo", _ => [new PackageItemData { ItemName = "PCWesLastLamp", Quantity = 5 }]);

[Gallery("Notice", "Screens")]
public sealed class NoticePage() : ScreenPage("Notice",
    x => [new Notice("The soup is back", "We are as surprised as you are.", x.Resolve<ITimeService>().NowUTX + 90_000)]);

[Gallery("Rewards", "Screens")]
public sealed class RewardsScreenPage() : ScreenPage("Rewards", _ => [RewardsPageModel.OneOfEach()]);

[Gallery("LegalDocument", "Screens")]
public sealed class LegalDocumentPage() : ScreenPage("LegalDocument", _ => [LegalDocuments.TermsOfService]);

[Gallery("NewsItem", "Screens")]
public sealed class NewsItemPage() : ScreenPage("NewsItem",
    _ => [new NewsItemDetails(new() { Title = "UI/NewsABookCameBack", Textlong = "UI/NewsABookCameBackText", Start = 1_772_412_000 })]);

[Gallery("ShowCase", "Screens")]
public sealed class ShowCasePage() : ScreenPage("ShowCase")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var response = await services.Resolve<INetworkService>().Do(new BannersRequest()).FetchAsync<BannersResponse>();
        return [new BannerDetails(response!.Banners!.Find(static x => x.ShowcaseTemplate is not null)!, services.Resolve<IModelMultiContainerProvider>(),
            services.Resolve<INLInventoryProvider>())];
    }
}

[Gallery("StoryShowCase", "Screens")]
public sealed class StoryShowCasePage() : ScreenPage("StoryShowCase",
    _ => [new MainStoryEventFamilyDetails(new() { Name = "LowWater", Template1 = "Greetings/Harbour" }, null, null)]);
