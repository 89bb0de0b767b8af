using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player who has just moved in with neighbours.</summary>
public abstract class HouseScreenPage(string route) : ScreenPage(route)
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var houses = services.Resolve<HouseService>();
        // The neighbours carry their boxes in at this very moment.
        for (var tries = 0; services.Resolve<HouseMembership>().Guild is null && tries < 50; tries++)
        {
            if ((await houses.CommandAsync(new() { GuildAutoSearch = true }))?.SearchResults?.Find(static x => x.GuildType == GuildType.Open) is { } open)
                await houses.CommandAsync(new() { GuildJoin = open.Gid });
            else
                await Wait.Seconds(0.1);
        }
        await services.Resolve<ChatService>().NotifyGuildJoined(tokenRefresh: false);
        services.Resolve<HouseMembership>().NextLogin = long.MaxValue;
        var scene = await houses.CommandAsync(new() { GuildFishAndCatsCheck = true });
        return Objects(houses.Known(scene?.Fish), houses.Known(scene?.Cats), services);
    }

    protected virtual object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) => [fish, cats];
}

[Gallery("House", "Screens")]
public sealed class HousePage() : HouseScreenPage("House");

[Gallery("HouseDetails", "Screens")]
public sealed class HouseDetailsPage() : HouseScreenPage("HouseDetails");

[Gallery("HouseBulletin", "Screens")]
public sealed class HouseBulletinPage() : HouseScreenPage("HouseBulletin");

[Gallery("HouseRoles", "Screens")]
public sealed class HouseRolesPage() : HouseScreenPage("HouseRoles");

[Gallery("HouseReward", "Screens")]
public sealed class HouseRewardPage() : HouseScreenPage("HouseReward");

[Gallery("HouseFishing", "Screens")]
public sealed class HouseFishingPage() : HouseScreenPage("HouseFishing");

[Gallery("HouseFishTank", "Screens")]
public sealed class HouseFishTankPage() : HouseScreenPage("HouseFishTank");

[Gallery("HouseCatGift", "Screens")]
public sealed class HouseCatGiftPage() : HouseScreenPage("HouseCatGift")
{
    private const int Gifts = 3;

    public override async Task<IVisualBase?> OpenAsync(IComponentContext services)
    {
        var view = await base.OpenAsync(services);
        if (view is HouseCatGiftView { ViewModel: { } shown })
        {
            await Wait.Until(() => shown.Gifts is not null);
            shown.Gifts = [.. services.Resolve<IModelContainerProviderEnumerable<HouseCat>>().AllModels().Take(Gifts).Select(static x => new CatGiftClientViewModel(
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
        [services.Resolve<HouseService>().Describe(services.Resolve<IModelContainerProvider<HouseCat>>().Get("GuildcatEclipse")!)];
}

[Gallery("OtherPlayerHouseDetails", "Screens")]
public sealed class OtherPlayerHouseDetailsPage() : HouseScreenPage("OtherPlayerHouseDetails")
{
    protected override object?[] Objects(List<GuildFishClient> fish, List<GuildCatClient> cats, IComponentContext services) => [services.Resolve<HouseMembership>().Gid];
}

[Gallery("HouseRankings", "Screens")]
public sealed class HouseRankingsPage() : HouseScreenPage("HouseRankings");
