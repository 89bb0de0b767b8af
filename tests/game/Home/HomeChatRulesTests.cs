using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class HomeChatRulesTests
{
    private readonly HomeData state = new();
    private readonly List<string> complaints = [];

    private HomeChatRules Rules(HomeScreenChatSchedule entry) => new(
        new()
        {
            Schedule = [entry],
            SpecialSched = [new() { Name = "Broken", Start = "soon", End = "" }, new() { Name = "Lanterns", Start = "2/14", End = "2/15" },
                new() { Name = "Wes", Start = "3/9", End = "3/9" }],
        }, complaints.Add);

    private static long Utx(string local) =>
        CommonUtils.UnixTimeSeconds(DateTime.Parse(local, System.Globalization.CultureInfo.InvariantCulture).ToUniversalTime());

    private bool IsSaid(HomeScreenChatSchedule entry, string local, bool hasMail = false, string character = "Wes", (int Month, int Day) birthday = default) =>
        Rules(entry).Find([entry.Type],
            new(Utx(local), state) { Character = character, Script = "HomeWes", AffinityLevel = 4, HasMail = hasMail, PlayerBirthday = birthday }).Count > 0;

    [Theory]
    [InlineData("2026-02-14 12:00", true, null, null, null, null)]
    [InlineData("2026-02-14 23:59:00", true, "22:00", "23:59", null, null)]
    [InlineData("2026-02-14 23:59:30", false, "22:00", "23:59", null, null)]
    [InlineData("2026-02-14 23:00", false, "22:00", "2:00", null, null)]
    [InlineData("2026-02-15 01:00", true, "22:00", "23:59", "0:00", "2:00")]
    [InlineData("2026-02-15 01:00", false, "22:00", null, null, null)]
    public void Hours_count_in_up_to_two_parts_of_the_day(string now, bool isSaid, string? start, string? end, string? start2, string? end2) =>
        Assert.Equal(isSaid, IsSaid(new() { Title = "A", Type = HomeScreenChatType.Tap, Start = start, End = end, Start2 = start2, End2 = end2 }, now));

    [Theory]
    [InlineData("Lanterns", "2026-02-15 23:30", true)]
    [InlineData("Lanterns", "2026-02-16 00:30", false)]
    [InlineData("CharBirthday", "2026-03-09 08:00", true)]
    [InlineData("CharBirthday", "2026-03-10 08:00", false)]
    [InlineData("Unheard of", "2026-06-01 08:00", true)]
    public void Special_days_follow_the_calendar_and_one_that_is_broken_spoils_no_other(string name, string now, bool isSaid)
    {
        Assert.Equal(isSaid, IsSaid(new() { Title = "A", Type = HomeScreenChatType.Tap, SpecialSched = name }, now));
        Assert.Contains("Broken", Assert.Single(complaints));
    }

    [Theory]
    [InlineData(5, 31, "2026-05-31 08:00", true)]
    [InlineData(5, 31, "2026-06-01 08:00", false)]
    [InlineData(2, 29, "2026-02-28 08:00", true)]
    [InlineData(2, 29, "2028-02-28 08:00", false)]
    [InlineData(0, 0, "2026-01-01 08:00", false)]
    public void The_player_has_one_birthday_in_every_year(int month, int day, string now, bool isSaid) =>
        Assert.Equal(isSaid, IsSaid(new() { Title = "A", Type = HomeScreenChatType.Tap, SpecialSched = "PlayerBirthday" }, now, birthday: (month, day)));

    [Fact]
    public void What_was_said_is_not_said_again_too_soon()
    {
        var set = new HomeScreenChatSchedule { Title = "Settled", Type = HomeScreenChatType.Set };
        var later = new HomeScreenChatSchedule { Title = "Long", Type = HomeScreenChatType.FirstHome2Days };
        var daily = new HomeScreenChatSchedule { Title = "Tea", Type = HomeScreenChatType.Tap, OncePerDay = true };
        var post = new HomeScreenChatSchedule { Title = "Post", Type = HomeScreenChatType.Inbox };
        Assert.False(IsSaid(later, "2026-03-01 12:00"));

        Rules(set).Record(state, HomeScreenChatType.Set, "HomeWes", "Settled", Utx("2026-03-01 12:00"));
        Assert.False(IsSaid(set, "2026-03-01 14:59"));
        Assert.True(IsSaid(set, "2026-03-01 15:00"));
        Assert.False(IsSaid(later, "2026-03-03 12:00"));
        Assert.True(IsSaid(later, "2026-03-03 12:01"));
        Rules(set).Forget(state, HomeScreenChatType.Set);
        Assert.True(IsSaid(set, "2026-03-01 12:01"));

        Assert.True(Rules(daily).Record(state, HomeScreenChatType.Tap, "stories/HomeWes.story", "Tea", Utx("2026-03-10 09:00")));
        Assert.False(IsSaid(daily, "2026-03-10 23:00"));
        Assert.True(IsSaid(daily, "2026-03-11 00:01"));
        Assert.True(IsSaid(daily, "2027-03-10 09:00"));
        Rules(daily).Forget(state, HomeScreenChatType.Tap);
        Assert.True(IsSaid(daily, "2026-03-10 23:00"));

        Assert.False(IsSaid(post, "2026-03-10 09:00"));
        Assert.True(IsSaid(post, "2026-03-10 09:00", hasMail: true));
        Assert.False(IsSaid(new() { Title = "A", Type = HomeScreenChatType.Tap, AffinityMin = 5 }, "2026-03-10 09:00"));
    }
}
