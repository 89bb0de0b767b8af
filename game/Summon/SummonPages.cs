/*
 * Describes sample screens for the gallery by giving ScreenPage a screen's name and a function
 * that builds its user objects. The objects must stand in the order in which the screen's view
 * reads them. Functions that need the catalogue or the inventory resolve them from the services
 * they receive. Guests, Card and Banner are shared, so a change to one of them shows on several
 * pages.
 */
using Autofac;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

// Gallery pages of screens that need user objects.

[Gallery("SummonGuest", "Screens")]
public sealed class SummonGuestPage() : ScreenPage("SummonGuest", _ => ["CharGreAcademy", true]);

/// <summary>
/// GenericSummonCharacterPreview takes a name as well as details and builds the character through
/// SetName, so no catalogue is needed here.
/// </summary>
[Gallery("SummonRareGuest", "Screens")]
public sealed class SummonRareGuestPage() : ScreenPage("SummonRareGuest", _ => ["CharAshAcademy", true]);

[Gallery("SummonPostCard", "Screens")]
public sealed class SummonPostCardPage() : ScreenPage("SummonPostCard", x => [Card(x, "PCRookmere"), false])
{
    internal static PostCardInstanceDetails? Card(IComponentContext services, string name) =>
        PostCardInstanceDetails.Get(name, services.Resolve<IModelMultiContainerProvider>(), 0);
}

[Gallery("SummonRarePostCard", "Screens")]
public sealed class SummonRarePostCardPage() : ScreenPage("SummonRarePostCard", x => [SummonPostCardPage.Card(x, "PCWesLastLamp"), true]);

[Gallery("SummonResults", "Screens")]
public sealed class SummonResultsPage() : ScreenPage("SummonResults",
    _ => [new SummonResponse { WonTypes = Guests, Payout = new() { Mobs = [.. Guests.Take(6)], PostCards = [.. Guests.Skip(6)] } }])
{
    // The order matters: six characters come first, then four postcards, because the results pages
    // split the list with Take(6) and Skip(6).
    internal static List<string> Guests => ["CharGerAcademy", "CharFinAcademy", "CharDreAcademy", "CharAshAcademy", "CharVicAcademy", "CharBryAcademy",
        "PCRookmere", "PCWesLastLamp", "PCMaxWetMap", "PCAshmere"];
}

/// <summary>
/// The guests are spread over two payouts, which SummonResultsTutorialViewModel adds up before it
/// shows them.
/// </summary>
[Gallery("FirstSummonResults", "Screens")]
public sealed class FirstSummonResultsPage() : ScreenPage("FirstSummonResults", _ => ["Wes", new RerollableSummonResponse
{
    Roll = [new() { Mobs = [.. SummonResultsPage.Guests.Take(6)] }, new() { PostCards = [.. SummonResultsPage.Guests.Skip(6)] }]
}]);

[Gallery("SummonRates", "Screens")]
public sealed class SummonRatesPage() : ScreenPage("SummonRates", x => [Banner(x), "DisclaimerTitle", "SummonDisclaimerContent"])
{
    internal static BannerDetails Banner(IComponentContext services)
    {
        var catalogue = services.Resolve<IModelMultiContainerProvider>();
        var people = catalogue.GetAll<Monster>().Where(static x => x is { Visible: true, CharacterName.Length: > 0 }).ToArray();
        // Rates are fractions of one: with 50 visible, named characters, each gets 0.02. There are
        // no postcard rates, so the rates page lists characters only.
        var banner = new BannerClient
        {
            Name = "Sample", Title = "MoonInvitation", FeaturedSSRMob = "CharCasAcademy",
            MobDropRates = people.ToDictionary(static x => x.Name, x => 1f / people.Length)
        };
        return new(banner, catalogue, services.Resolve<INLInventoryProvider>());
    }
}

[Gallery("SummonFeatured", "Screens")]
public sealed class SummonFeaturedPage() : ScreenPage("SummonFeatured", x => [SummonRatesPage.Banner(x).AllSSR]);

[Gallery("Video", "Screens")]
public sealed class VideoPage() : ScreenPage("Video",
    x => [new SummonHistoryItem(new() { Types = [.. SummonResultsPage.Guests] }, x.Resolve<IModelMultiContainerProvider>())]);
