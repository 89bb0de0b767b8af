/*
 * Builds a comic screen from markup, sets or runs the time of its TimelineDirector and checks what
 * the tracks and the page control make of it. Play puts the given tracks, markers and objects into
 * a timeline of 20 seconds, and Show freezes it at one moment. Other tests let the host run, so
 * that the director moves by itself, and allow for the length of a frame. SequenceScreen sits
 * above the comic and records the calls that ControlSequenceDirector makes to its view.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>The tracks that move a comic's panels, and how it is leafed through.</summary>
public sealed class SequenceTests : IDisposable
{
    private readonly Host host = new();

    public void Dispose() => host.Dispose();

    private SceneObject Play(string tracks, string objects = "", string markers = "", string more = "")
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"""
            <object name="Screen"><SequenceScreen/><object id="root" name="Comic">{objects}{more}
              <TimelineDirector><timeline duration="20"><markers>{markers}</markers><tracks>{tracks}</tracks></timeline></TimelineDirector>
            </object></object>
            """), null);
        return root;
    }

    private static TimelineDirector DirectorOf(SceneObject screen) => screen.GetComponentInChildren<TimelineDirector>()!;

    private void Show(SceneObject screen, double time)
    {
        // With speed 0 the step applies the tracks at exactly this time and doesn't move it on.
        DirectorOf(screen).Speed = 0;
        DirectorOf(screen).Time = time;
        host.Step();
    }

    /// <summary>
    /// The first clip comes in over 2 seconds from 1, so 1.5 gives 0.5 / 2 = 0.25. Where the clips
    /// overlap, from 6 to 7, the group stays at 1. At 9 half of the last ease is left, and at 10
    /// the clip is already over, so its end doesn't belong to it.
    /// </summary>
    [Theory]
    [InlineData(0.5, 0, false)]
    [InlineData(1.5, 0.25f, true)]
    [InlineData(4, 1, true)]
    [InlineData(6.5, 1, true)]
    [InlineData(9, 0.5f, true)]
    [InlineData(10, 0, false)]
    public void A_group_is_shown_as_far_as_its_clips_weigh(double time, float alpha, bool active)
    {
        var screen =
            Play("""<CanvasGroupActivationTrack bound="@panel"><clips><clip start="1" end="7" easeIn="2"/><clip start="6" end="10" easeOut="2"/></clips></CanvasGroupActivationTrack>""",
            """<object id="panel" name="Panel"><CanvasGroup/></object>""");
        var panel = screen.GetComponentInChildren<CanvasGroup>()!;
        Show(screen, time);
        Assert.Equal((alpha, active), (panel.Alpha, panel.SceneObject.ActiveSelf));
    }

    /// <summary>
    /// The text has 10 characters and 3 words. By characters, 0.35 * 10 = 3.5: three are visible
    /// and the fourth is half there. By words, 0.5 * 3 = 1.5: "A" is visible, all of "boat." is at
    /// 0.5, and "So" is still hidden.
    /// </summary>
    [Theory]
    [InlineData("Character", 0.35, new[] { 1f, 1, 1, 0.5f, 0, 0, 0, 0, 0, 0 })]
    [InlineData("Word", 0.5, new[] { 1f, 1, 0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0, 0, 0 })]
    public void A_text_is_typed_while_its_clip_comes_in(string style, double part, float[] alphas)
    {
        var screen =
            Play($"""<TextTypewriterTrack bound="@text" StyleGroup="{style}"><clips><clip start="0" end="10" easeIn="1"/></clips></TextTypewriterTrack>""",
            """<object id="text" name="Text" size="900 100"><Canvas/><Label text="A boat. So"/></object>""");
        Show(screen, part);
        host.Step();
        var quads = screen.GetComponentInChildren<Label>()!.Layout.Alter();
        for (var i = 0; i < alphas.Length; i++)
        {
            // Blanks show nothing, so their alpha isn't compared.
            if ("A boat. So"[i] != ' ')
                Assert.Equal(alphas[i], quads[i].Alpha, 0.01f);
        }
    }

    [Fact]
    public void A_part_repeats_until_the_reader_presses_and_never_after_a_jump()
    {
        var screen = Play("""<RepeatUntilInputTrack bound="@button"><clips><clip start="2" end="4"/></clips></RepeatUntilInputTrack>""",
            """<object id="button" name="Button"><Button/></object>""");
        var director = DirectorOf(screen);
        director.Speed = 2;
        host.Run(4);
        // At speed 2 the time would be 8 by now if the clip didn't send it back to 2 again and
        // again. The speed itself isn't touched.
        Assert.InRange(director.Time, 2, 4);
        Assert.Equal(2, director.Speed);

        director.Time = 6;
        host.Run(0.5);
        // 6 + 0.5 * 2 = 7. A jump past the clip isn't pulled back into it.
        Assert.InRange(director.Time, 6.9, 7.1);

        director.Time = 2.5;
        host.Step();
        screen.GetComponentInChildren<Button>()!.OnSubmit();
        host.Run(0.2);
        // Without the press the time would be about 3. So the press leaps to the clip's end at 4,
        // and the rest of the 0.2 seconds goes on from there.
        Assert.InRange(director.Time, 4, 4.5);
        host.Run(1);
        Assert.InRange(director.Time, 5.9, 6.5);
    }

    [Fact]
    public void A_picture_fades_and_grows()
    {
        var screen = Play("""
            <ObjectFadeTrack bound="@panel"><clips><clip start="0" end="2" fadeFrom="0" fadeTo="1"/></clips></ObjectFadeTrack>
            <ObjectScaleTrack bound="@panel"><clips><clip start="0" end="2" scaleFrom="1 1 1" scaleTo="3 3 3"/></clips></ObjectScaleTrack>
            """, """<object id="panel" name="Panel"><Image color="#102030"/></object>""");
        // One second is half of both clips: alpha is midway between 0 and 1, and scale midway
        // between 1 and 3. The tolerances allow for a frame.
        host.Run(1);
        var image = screen.GetComponentInChildren<Image>()!;
        Assert.Equal(0.5, image.Color.A, 0.02);
        Assert.Equal(2, image.Transform.LocalScale.X, 0.04);
    }

    /// <summary>
    /// The signals at 5, 10 and 15 divide the timeline into pages. The two named events belong to
    /// the test of skipping.
    /// </summary>
    private const string Pages = """
        <SignalMarker at="5" signal="WaitForInput"/><SignalMarker at="10" signal="WaitForNext"/><SignalMarker at="15" signal="WaitForInput"/>
        <SignalMarker at="3" signal="AttributionSendEvent" name="early"/><SignalMarker at="12.5" signal="AttributionSendEvent" name="late"/>
        """;

    [Fact]
    public void Reading_on_passes_over_no_panel_that_is_about_to_appear()
    {
        var screen = Play("""<ObjectFadeTrack bound="@panel"><clips><clip start="2" end="3"/><clip start="4.7" end="5"/></clips></ObjectFadeTrack>""",
            """<object id="panel" name="Panel"><Image/></object>""", Pages, "<ControlSequenceDirector/>");
        host.Step();

        var seen = new List<double>();
        foreach (var time in new[] { 1, 4.5, 4.8 })
        {
            Show(screen, time);
            screen.GetComponentInChildren<ControlSequenceDirector>()!.ReadOn();
            seen.Add(Math.Round(DirectorOf(screen).Time, 2));
        }
        // Reading on lands 0.02 behind the next point of interest: from 1 the clip that starts at
        // 2, from 4.5 the one at 4.7, and from 4.8 the stop at 5, since no further clip begins
        // before it.
        Assert.Equal([2.02, 4.72, 5.02], seen);
    }

    [Fact]
    public void Pages_are_turned_forward_to_the_end_and_back_to_the_first()
    {
        var screen = Play("", markers: Pages, more: "<ControlSequenceDirector/>");
        var (control, director) = (screen.GetComponentInChildren<ControlSequenceDirector>()!, DirectorOf(screen));
        var view = screen.GetComponent<SequenceScreen>()!;
        control.TimelineSequenceView = view;
        host.Step();

        var seen = new List<double>();
        for (var i = 0; i < 4; i++)
        {
            control.GotoNextPage();
            host.Step();
            seen.Add(Math.Round(director.Time, 2));
        }
        // Forward, each page ends 0.02 behind its signal, and the last call stops 0.03 short of
        // the duration of 20.
        Assert.Equal([5.02, 10.02, 15.02, 19.97], seen);
        // Reaching the end doesn't continue the story at once. The request follows within 0.6
        // seconds, which leaves the reader time to turn back.
        Assert.Equal((true, 0), (control.ReachedTimelineEnd, view.Continued));
        host.Run(0.6);
        Assert.Equal(1, view.Continued);

        seen.Clear();
        for (var i = 0; i < 3; i++)
        {
            control.GotoPreviousPage();
            host.Step();
            seen.Add(director.Time);
        }
        // Backward, the time is set exactly on a signal. From the end the first step leads to 10
        // and not to 15, and on the first page it stays at 5.
        Assert.Equal([10, 5, 5], seen);

        // Whoever turns back from the end has done so for good.
        control.BeginPageByPage();
        control.GotoNextPage();
        Assert.True(control.ReachedTimelineEnd);
        control.GotoPreviousPage();
        host.Run(0.6);
        // Continued is still 1 from before, so turning back has called off the request that was
        // pending, and the time stands still at 10.
        Assert.Equal((10, 1), (director.Time, view.Continued));
        control.GotoNextPage();
        control.GotoNextPage();
        control.GotoPreviousPageAndAutoPlay();
        host.Run(0.6);
        Assert.Equal(1, view.Continued);
    }

    [Theory]
    [InlineData(-1, "early")]
    [InlineData(4, "early late")]
    public void What_a_skip_leapt_over_is_told_at_the_end(double skipped, string told)
    {
        var screen = Play("", markers: Pages, more: "<ControlSequenceDirector/>");
        var view = screen.GetComponent<SequenceScreen>()!;
        // After 4 seconds the event at 3 has been sent and the one at 12.5 hasn't. With SkipTime
        // 4, the destruction sends what lies behind that time, so "late" is added and "early"
        // isn't repeated.
        host.Run(4);
        view.SkipTime = skipped;
        screen.GetComponentInChildren<ControlSequenceDirector>()!.SceneObject.DestroyNow();
        Assert.Equal(told, string.Join(' ', view.Events));
    }
}

/// <summary>Notes what a sequence asks of its screen.</summary>
public sealed class SequenceScreen : Component, ITimelineSequenceView
{
    /// <summary>
    /// Play names this component in its markup, so the class can't be renamed without changing the
    /// template there.
    /// </summary>
    public List<string> Events { get; } = [];
    public int Continued { get; private set; }
    public Action? OnSequenceCompleted { get; set; }
    public Action? OnFastForwardChanged { get; set; }
    public Action? OnAutoPlayChanged { get; set; }
    public Button? SkipButton => null;
    public bool IsAutoPlay { get; set; }
    /// <summary>
    /// -1 means that nothing was skipped, and then no event is made up for at the end.
    /// </summary>
    public double SkipTime { get; set; } = -1;

    public void PlayFromResource(StorySequenceHeaders headers) { }
    public void AttributionSendEvent(string eventName, IReadOnlyDictionary<string, string> eventValues) => Events.Add(eventName);
    public bool RequestWaitForInput(string name) => false;
    public void RequestContinue() => Continued++;
}
