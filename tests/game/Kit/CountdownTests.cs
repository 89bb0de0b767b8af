/*
 * Tests the timers that count down to a moment, show one field of the time left, or count up. The
 * countdowns take the present from a manual clock, while their ticks and the counting up go by
 * scene time, so a test moves the two separately. AddTimer builds a timer from markup and TextOf
 * reads its time.
 */
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class CountdownTests : IDisposable
{
    /// <summary>
    /// These pieces of markup end in a space so that further attributes can be joined on.
    /// </summary>
    private const string All = """showDays="true" showHours="true" showMinutes="true" showSeconds="true" """;
    private const string NoZeros = """hideDaysIfZero="true" hideHoursIfZero="true" hideMinutesIfZero="true" """;

    private readonly ManualClock clock = new();
    private readonly KitScene page;

    public CountdownTests()
    {
        // Has to be set before the page is made, so that nothing on it starts with another clock.
        Clock.Current = clock;
        page = new("Bound widgets");
    }

    public void Dispose() => page.Dispose();

    /// <summary>
    /// 93,784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds. Zeros are hidden only in front:
    /// one hour keeps its minutes as 01:00. The single field adds one to days and hours unless
    /// roundUp is false, so 23 hours 10 minutes give 24, but 330 seconds stay 05 minutes.
    /// </summary>
    [Theory]
    [InlineData(93_784, "Countdown", All, "1:02:03:04")]
    [InlineData(93_784, "Countdown", All + """maxFieldsToShow="2" """, "1:02")]
    [InlineData(93_784, "Countdown", All + """useLocalizedDividers="true" """, "1d 02h 03m 04s")]
    [InlineData(7_384, "Countdown", All + NoZeros, "02:03:04")]
    [InlineData(59, "Countdown", All + NoZeros, "59")]
    [InlineData(3_600, "Countdown", """showHours="true" showMinutes="true" hideMinutesIfZero="true" """, "01:00")]
    [InlineData(-9, "Countdown", All, "0:00:00:00")]
    [InlineData(86_400, "CountdownSingleField", All, "2")]
    [InlineData(83_400, "CountdownSingleField", All, "24")]
    [InlineData(330, "CountdownSingleField", All, "05")]
    [InlineData(45, "CountdownSingleField", All, "45")]
    [InlineData(93_784, "CountdownSingleField", """showHours="true" """, "03")]
    [InlineData(93_784, "CountdownSingleField", All + """roundUp="false" useLocalizedDividers="true" """, "1d")]
    [InlineData(125, "CountdownSingleField", All + """useLocalizedDividers="true" """, "02m")]
    public void The_time_left_is_shown_in_the_fields_that_the_template_wants(long left, string timer, string fields, string expected)
    {
        Model.LightsOut = clock.Seconds + left;
        Assert.Equal(expected, TextOf(AddTimer(timer, fields + """m_Timestamp="LightsOut" """)));
    }

    [Fact]
    public void A_countdown_ticks_ends_once_and_starts_again_with_a_new_moment()
    {
        Model.LightsOut = clock.Seconds + 2;
        var timer = AddTimer("Countdown", """showSeconds="true" m_Timestamp="LightsOut" """);
        var ends = 0;
        timer.GetComponent<Countdown>()!.CountdownEnded.AddListener(() => ends++);
        var seen = new List<string>();
        for (var second = 0; second < 4; second++)
        {
            seen.Add(TextOf(timer));
            // The clock changes the time left; the 1.1 seconds of scene time let the timer tick
            // once and show it.
            clock.Advance(1);
            page.Scene.Run(1.1);
        }
        Assert.Equal(["02", "01", "00", "00"], seen);
        Assert.Equal(1, ends);

        // The new moment shows at once, with no scene time in between.
        Model.LightsOut = clock.Seconds + 30;
        Assert.Equal("30", TextOf(timer));
        // A moment long past shows zero, but the end is not announced a second time.
        Model.LightsOut = 0;
        Assert.Equal(("00", 1), (TextOf(timer), ends));
    }

    [Fact]
    public void Code_may_hold_a_countdown_back()
    {
        var timer = AddTimer("CountdownComponent", """showSeconds="true" """);
        var countdown = timer.GetComponent<CountdownComponent>()!;
        countdown.SetTimestamp(clock.Seconds + 20, dontStartCountdown: true);
        page.Scene.Run(2);
        Assert.NotEqual("20", TextOf(timer));
        // This sets the held countdown going. The manual clock has stood still, so 20 seconds are
        // still left.
        countdown.CountdownFinished = false;
        page.Scene.Run(1.1);
        Assert.Equal("20", TextOf(timer));
    }

    [Fact]
    public void Counting_up_starts_with_the_first_second_and_can_be_stopped()
    {
        var timer = AddTimer("Countup", """showMinutes="true" showSeconds="true" playOnAwake="false" """);
        var counter = timer.GetComponent<Countup>()!;
        page.Scene.Run(2);
        Assert.Equal("00:00", TextOf(timer));
        counter.StartCount();
        page.Scene.Run(0.1);
        // The first second shows as soon as counting starts, so 2.1 seconds more lead to 3.
        Assert.Equal("00:01", TextOf(timer));
        page.Scene.Run(2.1);
        Assert.Equal("00:03", TextOf(timer));
        counter.StopCount();
        page.Scene.Run(2);
        Assert.Equal("00:03", TextOf(timer));
        // Starting again begins anew and does not go on from 3.
        counter.StartCount();
        page.Scene.Run(0.1);
        Assert.Equal("00:01", TextOf(timer));
    }

    private BoundWidgetsPageModel Model => page.Top<BoundWidgetsPageView>().ViewModel;

    private SceneObject AddTimer(string type, string fields)
    {
        var timer = page.Add(
            $"""<object name="Timer"><Label/><LocalizeTextEvent id="text" entry="Gallery/LightsOutIn"/><{type} localizeText="@text" {fields}/></object>""");
        page.Scene.Run(0.05);
        return timer;
    }

    /// <summary>
    /// Takes off the words of the localized entry, so that tests compare the time alone.
    /// </summary>
    private static string TextOf(SceneObject timer) => timer.GetComponent<Label>()!.Text.Replace("Lights out in ", "");
}
