using Brindle.Battle;
using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Summon;

/// <summary>Rules for banners and missions, checked with the sample player's belongings.</summary>
public sealed class RulesTests
{
    [Fact]
    public void Banners_are_shown_to_those_who_can_use_them()
    {
        using var played = new PlayedScreen("SummonRates");
        var (catalogue, inventory) = (played.Get<IModelMultiContainerProvider>(), played.Get<INLInventoryProvider>());
        const long Now = 1000;
        // Ulric has come more than five times, including his tokens; Ash once.
        var all = new[]
        {
            Banner("Full", x => x.FeaturedSSRMob = "CharUlrAcademy"),
            Banner("Over", x => (x.FeaturedSSRMob, x.SecondaryFeatureStopTime) = ("CharAshAcademy", Now)),
            Banner("Never", x => x.FeaturedSSRMob = "CharAshAcademy"),
            Banner("Sure", x => (x.Spins, x.SecondaryFeatureStopTime) = ([new() { VIPGoal = 100, VIPGoalProgress = 25 }], -1)),
            Banner("Soon", x => (x.FeaturedSSRMob, x.SecondaryFeatureStopTime) = ("CharAshAcademy", Now + 1)),
        };
        Assert.Equal("Over", BannerDetails.ShowcaseBanner(all, inventory)?.Name);
        Assert.Equal(["Over", "Sure", "Soon"], BannerDetails.FeaturedBanners(all, inventory, Now)!.Select(x => x.Name!));
        Assert.Equal(["Full"], BannerDetails.FeaturedBanners([all[0]], inventory, Now)!.Select(x => x.Name!));
        Assert.Null(BannerDetails.FeaturedBanners([], inventory, Now));

        Assert.Equal((0.25f, false, 1L), (all[3].BaseSpinVIPGoalProgressPercent, all[3].BaseSpinGoalReached, all[3].SecondarySpinCount));
        Assert.Equal((0f, true, false), (all[0].BaseSpinVIPGoalProgressPercent, all[0].BaseSpinGoalReached, all[0].CanUseTickets));
        // Not enough letters for ten invitations, but for one.
        var letters = (int)inventory.GetAmount("Tickets", "MainGachaTicket");
        Assert.Equal([true, false], new[] { letters, letters + 1 }.Select(x =>
            Banner("Post", y => y.Spins = [new() { TicketSubstitute = "MainGachaTicket", TicketSubstituteCount = 1 },
                new() { TicketSubstituteCount = x }]).HasTicketsForSecondarySpin));
        var now = CommonUtils.UnixTimeSeconds();
        Assert.Equal([true, true, false],
            new[] { 0, now - 10, now + 100 }.Select(x => Banner("Gift", y => (y.FreePackage, y.FreePackageNextUTX) = ("Soap", x)).IsFreePackageAvailable));

        // The film shows a door that hints at the rarity behind it.
        Assert.Equal([1, 4], Films(all[0], 0, "CharTobAcademy", "CharAshAcademy"));
        Assert.Equal([1, 3], Films(all[0], 2, "CharTobAcademy", "PCRookmere"));
        Assert.Equal([1, 4], Films(all[0], 1, "CharTobAcademy"));
        Assert.Equal([1, 2], Films(all[0], 0, "PCWesLastLamp", "Nobody"));
        var cards = Banner("Cards", x => x.FeaturedSSRPostCard = "PCWesLastLamp");
        Assert.Equal([1, 3], Films(cards, 0, "PCWesLastLamp"));
        Assert.Equal([1, 2], Films(cards, 0, "PCRookmere"));

        BannerDetails Banner(string name, Action<BannerClient> set)
        {
            var client = new BannerClient { Name = name };
            set(client);
            return new(client, catalogue, inventory);
        }

        List<int> Films(BannerDetails banner, int drawn, params string[] won) => SummonViewModel.GenerateSummonSequence(banner, won, catalogue, _ => drawn);
    }

    [Fact]
    public void Whoever_comes_twice_at_once_was_not_here_before()
    {
        using var played = new PlayedScreen("SummonRates");
        // Ulric had come more than five times before; Ash has come only now.
        Assert.Equal(("SummonAlreadyHere", 2), Told("CharUlrAcademy", "CharUlrAcademy"));
        Assert.Equal(("SummonAlreadyHereOrTwice", 2), Told("CharUlrAcademy", "CharAshAcademy", "CharAshAcademy"));

        (string Key, int Count) Told(params List<string> won)
        {
            var results = new SummonResultsViewModel(played.Get<IModelMultiContainerProvider>(), played.Popups, played.Get<INLInventoryProvider>());
            results.Initialize(new() { WonTypes = won });
            return (results.AlreadyHereKey, results.AlreadyHere);
        }
    }

    [Fact]
    public void The_first_guest_is_the_same_every_time_and_never_who_waits_at_home()
    {
        IntroCharacter[] choices = [new() { Name = "A", LayeredModel = "a" }, new() { Name = "B", LayeredModel = "b" },
            new() { Name = "C", LayeredModel = "c" }];
        var picks = Enumerable.Range(0, 200).Select(x => (Uid: $"PLAYER{x}", Guest: IntroGuest.Pick($"PLAYER{x}", "b", choices))).ToList();
        Assert.All(picks, x => Assert.Equal(x.Guest, IntroGuest.Pick(x.Uid, "b", choices)));
        Assert.Equal(["A", "C"], picks.Select(x => x.Guest!).Distinct().Order());
        Assert.Equal("A", IntroGuest.Pick("X", "a", choices[..1]));
        Assert.Null(IntroGuest.Pick("X", "a", []));
    }

    [Theory]
    [InlineData(250, 0.775f)]
    [InlineData(50, 0.05f)]
    [InlineData(300, 1)]
    [InlineData(0, 0)]
    public void The_bar_of_a_week_fills_evenly_from_goal_to_goal(long progress, float fill) =>
        Assert.Equal(fill, LimitedMissionsClientContentProvider.FillFor([new() { Goal = 100 }, new() { Goal = 200 }, new() { Goal = 300 }], progress, 0.1f), 4);

    [Fact]
    public void Spins_count_down_to_the_next_bonus()
    {
        var reminders = new Reminders();
        var package = new TimedCumulativeBonusPackageDetails(new()
        {
            Name = "Lantern", Spin1Cost = 50,
            CumulativeBonuses = new() { [10] = "A", [30] = "B", [50] = "C" }
        }, reminders);
        Assert.Equal((10, 0L, 50), (package.CountdownToNextCumulative, package.Countdown, package.Spin1Cost));
        package.UpdateData(new() { ExpectedErrorKey = "No", ResettingLevel = 12 });
        Assert.Equal(10, package.CountdownToNextCumulative);
        var (tuesday, friday) = (new DateTime(2026, 12, 29, 0, 0, 0, DateTimeKind.Utc), new DateTime(2026, 12, 25, 0, 0, 0, DateTimeKind.Utc));
        foreach (var (spins, left) in new (int, int?)[] { (10, 20), (12, 18), (30, 20), (60, null) })
        {
            package.UpdateData(new()
            {
                ResettingLevel = spins, NextFridayTicks = friday.Ticks,
                NextTuesdayTicks = tuesday.Ticks, FreeSpinsUsed = spins == 60 ? 1 : 0
            });
            Assert.Equal(left, package.CountdownToNextCumulative);
        }
        Assert.Equal([("Lantern", CommonUtils.UnixTimeSeconds(friday))], reminders.Told);
    }

    private sealed class Reminders : IFreeSpinReminder
    {
        public List<(string, long)> Told { get; } = [];

        public void SetNextTimedCumulativeFreeSpinNotificationBubbleTime(
            string name, TimedCumulativeBonusPackageRequest request, long resetTime, bool includeMidnight) => Told.Add((name, resetTime));
    }
}
