using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("House", "Screens")]
public sealed class HousePage() : HouseScreenPage("House");

[Gallery("HouseDetails", "Screens")]
public sealed class HouseDetailsPage() : HouseScreenPage("HouseDetails");

[Gallery("HouseApplications", "Screens")]
public sealed class HouseApplicationsPage() : HouseScreenPage("HouseApplications")
{
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is not HouseApplicationsView { ViewModel: { } shown } || !await AwaitAsync(view, () => shown.Applicants is not null))
            return view;
        shown.Applicants =
        [
            new(new() { Uid = "ONE", CustomName = "Silas M", CustomMessage = "I bring my own cup.", Favorite = "CharEmiAcademy" }, 41200),
            new(new() { Uid = "TWO", CustomName = "Tea at Two", Favorite = "CharFinAcademy" }, 9800),
        ];
        return view;
    }
}

[Gallery("HouseApplicant", "Screens")]
public sealed class HouseApplicantPage() : HouseScreenPage("HouseApplicant")
{
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) =>
        [new UserDataIncidental { Uid = "ONE", CustomName = "Silas M", CustomMessage = "I bring my own cup.", Favorite = "CharEmiAcademy" }];
}

[Gallery("HouseBulletin", "Screens")]
public sealed class HouseBulletinPage() : HouseScreenPage("HouseBulletin");

[Gallery("HouseRoles", "Screens")]
public sealed class HouseRolesPage() : HouseScreenPage("HouseRoles");

[Gallery("HouseReward", "Screens")]
public sealed class HouseRewardPage() : HouseScreenPage("HouseReward");

[Gallery("HouseFishing", "Screens")]
public sealed class HouseFishingPage() : HouseScreenPage("HouseFishing");

[Gallery("HouseFishTank", "Screens")]
public sealed class HouseFishTankPage() : HouseScreenPage("HouseFishTank")
{
    /// <summary>The player has greeted the cat that likes the second fish.</summary>
    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is HouseFishTankView { ViewModel: { Fish: [_, var liked, ..] } shown })
            shown.Fish = [.. shown.Fish.Select(x => x == liked ? x with { CatBountied = true, CatHidden = false } : x)];
        return view;
    }
}

[Gallery("HouseCatGift", "Screens")]
public sealed class HouseCatGiftPage() : HouseScreenPage("HouseCatGift")
{
    private const int Gifts = 3;

    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is HouseCatGiftView { ViewModel: { } shown } && await AwaitAsync(view, () => shown.Gifts is not null))
        {
            shown.Gifts = [.. services.Resolve<IModelContainerProviderEnumerable<HouseCat>>().AllModels().Take(Gifts)
                .Select(static x => new CatGiftClientViewModel(
                    new() { Cat = x.Name, LocKey = "CatGiftThanks" }, x, new() { Currency = new() { [Constants.FSTONES] = 20 } }))];
        }
        return view;
    }
}

[Gallery("HouseFishProfile", "Screens")]
public sealed class HouseFishProfilePage() : HouseScreenPage("HouseFishProfile")
{
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) => [fish.FirstOrDefault(), 2];
}

[Gallery("HouseCatProfile", "Screens")]
public sealed class HouseCatProfilePage() : HouseScreenPage("HouseCatProfile")
{
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) =>
        [new IndexHouseCat { Cat = services.Resolve<IModelContainerProvider<HouseCat>>().Get("GuildcatBiscuit")!, Bountied = true, Visits = 7, Claims = 6 }];
}

[Gallery("OtherPlayerHouseDetails", "Screens")]
public sealed class OtherPlayerHouseDetailsPage() : HouseScreenPage("OtherPlayerHouseDetails")
{
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) =>
        [services.Resolve<HouseMembership>().Gid];
}

[Gallery("HouseRankings", "Screens")]
public sealed class HouseRankingsPage() : HouseScreenPage("HouseRankings");
