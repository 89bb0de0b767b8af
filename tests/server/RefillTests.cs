/*
 * Checks how used-up units come back, by moving a Refills object to chosen points in time with
 * BringUpTo and reading the amounts it then holds. The rules come from WorldContent, so the
 * expected numbers hold only for that data. Stam grows unit by unit, while Arena jumps to its
 * maximum when a new day begins. Tests that also turn the clock back keep one Refills object
 * throughout, so each result there depends on the calls before it.
 */
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class RefillTests
{
    /// <summary>
    /// Stam regains one unit per 300 seconds and stops at 300. After 950 seconds, three units are
    /// back and 50 seconds count towards the fourth, so 250 remain.
    /// </summary>
    [Theory]
    // Units grow with time, up to their maximum.
    [InlineData(RefillableCurrency.Stam, 10, 299, 10, 1)]
    [InlineData(RefillableCurrency.Stam, 10, 300, 11, 300)]
    [InlineData(RefillableCurrency.Stam, 10, 950, 13, 250)]
    [InlineData(RefillableCurrency.Stam, 299, 6000, 300, 300)]
    // A new day fills up the units, however many days have passed.
    [InlineData(RefillableCurrency.Arena, 1, 999, 1, 0)]
    [InlineData(RefillableCurrency.Arena, 1, 1000, 5, 0)]
    [InlineData(RefillableCurrency.Arena, 1, 3 * 86400 + 999, 5, 0)]
    public void Time_fills_what_was_used(RefillableCurrency currency, int amount, long seconds, int expected, long untilNext)
    {
        var rules = new WorldContent(WorldContent.FindFolder()).Refills;
        // The next day starts 1,000 seconds after now, which is why 999 seconds bring Arena
        // nothing and 1,000 fill it to 5.
        var refills = Refills.Full(rules, now: 1_000_000, nextDay: 1_001_000);
        var progress = refills.Progress[currency];
        (progress.Amount, progress.TimeUntilNextRegen) = (amount, progress.SecondsPerRegen);

        refills.BringUpTo(1_000_000 + seconds);

        Assert.Equal((expected, untilNext), (progress.Amount, progress.TimeUntilNextRegen));
        Assert.True(progress.TimeUntilReset == 0 || progress.TimeUntilReset > refills.At);
    }

    [Fact]
    public void A_clock_set_back_and_forth_fills_nothing_twice()
    {
        const int Hour = 3600, Start = 100 * 86400;
        var refills = Refills.Full(new WorldContent(WorldContent.FindFolder()).Refills, Start, Start + 86400);
        var stamina = refills.Progress[RefillableCurrency.Stam];

        int GainBy(long now)
        {
            // Emptying the amount first makes the returned amount the gain of this move alone.
            stamina.Amount = 0;
            refills.BringUpTo(now);
            return stamina.Amount;
        }

        Assert.Equal(120, GainBy(Start + 10 * Hour));
        // Tuple parts are evaluated from left to right: the clock first goes back, then through
        // the same ten hours that already gave 36,000 / 300 = 120 units.
        Assert.Equal((0, 0), (GainBy(Start), GainBy(Start + 10 * Hour)));
        Assert.Equal(12, GainBy(Start + 11 * Hour));

        // What a clock that was once a year ahead has brought is deducted later, and no more than that.
        Assert.Equal((300, 0), (GainBy(Start + 365 * 86400), GainBy(Start + 11 * Hour)));
        // The 26 hours since hour 11 bring nothing; the hour after them brings the usual 3,600 /
        // 300 = 12.
        Assert.Equal((0, 12), (GainBy(Start + 37 * Hour), GainBy(Start + 38 * Hour)));
    }

    [Fact]
    public void Each_day_fills_up_once_wherever_the_clock_has_been()
    {
        const int Day = 86400, Start = 100 * Day;
        var refills = Refills.Full(new WorldContent(WorldContent.FindFolder()).Refills, Start, Start + Day);
        var arena = refills.Progress[RefillableCurrency.Arena];

        int AmountOn(int day)
        {
            arena.Amount = 0;
            refills.BringUpTo(Start + day * Day + 10);
            return arena.Amount;
        }

        // Day 1 pays although day 365 came before it, while returning to 365, 1 or 2 brings
        // nothing.
        Assert.Equal([0, 5, 0, 5, 0, 5, 0, 0, 5], new[] { 0, 365, 0, 1, 365, 2, 1, 2, 3 }.Select(AmountOn));
    }

    [Fact]
    public void A_day_that_comes_after_many_later_ones_still_fills_up_once()
    {
        const int Hour = 3600, Day = 24 * Hour, Start = 100 * Day;
        var refills = Refills.Full(new WorldContent(WorldContent.FindFolder()).Refills, Start, Start + Day);

        (int Arena, int Stamina) GainBy(long seconds)
        {
            foreach (var progress in refills.Progress.Values)
                progress.Amount = 0;
            refills.BringUpTo(Start + seconds);
            return (refills.Progress[RefillableCurrency.Arena].Amount, refills.Progress[RefillableCurrency.Stam].Amount);
        }

        // Seventy later days are visited before day 3, which must still count as new.
        for (var day = 200; day < 270; day++)
            GainBy(day * Day);
        Assert.Equal(5, GainBy(3 * Day + Hour).Arena);
        refills.Progress[RefillableCurrency.Stam].TimeUntilNextRegen = 300; // As if all that is owed had been made up for.

        Assert.Equal((0, 120), GainBy(3 * Day + 11 * Hour));
        Assert.Equal((0, 0), GainBy(3 * Day + Hour));
        Assert.Equal((0, 0), GainBy(3 * Day + 11 * Hour));
    }
}
