/*
 * Checks how progress bars, their number labels and their reward markers follow a value over time.
 * Some tests open the "Bars" scene, click its buttons and let time run; others parse a small
 * template in a bare host to control markers or bindings exactly. A range is asserted while an
 * animation is under way and an exact value after it has ended, so the running times matter as
 * much as the clicks.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class BarTests
{
    [Fact]
    public void Points_fill_the_level_the_season_and_the_rewards()
    {
        using var scene = WidgetScene.Open("Bars");
        float Fill(string bar) => scene.Find<Image>(bar + "/Fill").FillAmount;
        Assert.Equal((0f, 0f, "0"), (Fill("Level"), Fill("Season"), scene.Text("SeasonPoints")));
        scene.Run(0.2);

        scene.Click("Some");
        scene.Run(0.1);
        // Still on the way from 0 to 0.25, so the fill must have left the start without having
        // arrived.
        Assert.InRange(Fill("Level"), 0.05f, 0.24f);
        Assert.InRange(int.Parse(scene.Text("SeasonPoints")), 1, 9);
        scene.Run(0.6);
        // Difference counts from 60: 10 points show "-50", and 100 points later show "+40".
        Assert.Equal((0.25f, 0.2f, "10", "-50"), (Fill("Level"), Fill("Season"), scene.Text("SeasonPoints"), scene.Text("Difference")));

        // When a level is complete, the bar is first shown full and only then empty.
        scene.Click("Some");
        scene.Click("Some");
        scene.Click("Some");
        scene.Run(0.3);
        // One click is worth a quarter of the level. Three more bring 0.25 to 1, which is passed
        // through before the bar drops to 0.
        Assert.InRange(Fill("Level"), 0.76f, 1);
        scene.Run(0.3);
        Assert.Equal(0, Fill("Level"));
        var level = scene.Object("Level");
        // Switching the object off and on must not play the last animation again or bring back the
        // old fill.
        level.SetActive(false);
        level.SetActive(true);
        scene.Run(0.1);
        Assert.Equal(0, Fill("Level"));

        scene.Click("Many");
        scene.Run(0.7);
        Assert.Equal((1f, "100", "+40"), (Fill("Season"), scene.Text("SeasonPoints"), scene.Text("Difference")));
        scene.Keep("bars");
        scene.Click("Many");
        scene.Click("Many");
        scene.Run(0.7);
        Assert.Equal("#F3AC50FF", scene.Find<Image>("Season/Fill").Color.ToString());
    }

    [Fact]
    public void A_newer_value_ends_the_way_to_an_older_one()
    {
        using var scene = WidgetScene.Open("Bars");
        var season = scene.Find<ProgressValueTrack>("Season");
        season.AnimateProgressAsync(100, 1, Maths.Easing.Linear).Forget();
        scene.Run(0.2);
        season.AnimateProgressAsync(10, 0.2f, Maths.Easing.Linear).Forget();
        // Runs longer than the 0.8 seconds the first animation had left, so if it were still going
        // it would overwrite the 10.
        scene.Run(1);
        Assert.Equal((10, "10"), (season.Progress, scene.Text("SeasonPoints")));
    }

    [Fact]
    public void A_reward_is_claimed_once_it_is_reached()
    {
        using var scene = WidgetScene.Open("Bars");
        var bar = scene.Find<ProgressBarWithMarkers>("Rewards");
        var gifts = bar.Markers.ConvertAll(x => x.GetComponentInChildren<Button>()!);
        // Clicks at the marker's place on the screen, as the buttons are found through the markers
        // and not by name.
        void Click(int index) => scene.ClickAt(ScreenMapping.ToScreen(gifts[index].Transform.Position, null));

        Click(0);
        // The first reward needs 20 points and there are none yet, so the click only tells what is
        // missing.
        Assert.Equal("20 points to go.", scene.Text("Told"));
        scene.Click("Many");
        scene.Run(0.1);
        Assert.Equal([ProgressBarMarkerState.Claimable, ProgressBarMarkerState.Claimable, ProgressBarMarkerState.InProgress, ProgressBarMarkerState.InProgress],
            bar.Markers.Select(x => x.ProgressBarMarkerState));
        Click(0);
        Assert.Equal("You got the reward for 20 points.", scene.Text("Told"));
        // Claiming hides the dot of that marker alone; the second reward is still waiting and
        // keeps its dot.
        Assert.Equal((ProgressBarMarkerState.Claimed, 0f, 1f),
            (bar.Markers[0].ProgressBarMarkerState, bar.Markers[0].NotificationDot!.canvasGroup.Alpha, bar.Markers[1].NotificationDot!.canvasGroup.Alpha));
    }

    /// <summary>Three markers at a fifth, a half and nine tenths of the way.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(5, 0.1)]
    [InlineData(10, 0.2)]
    [InlineData(15, 0.35)]
    [InlineData(30, 0.9)]
    [InlineData(35, 1)]
    public void The_fill_stands_between_the_markers(int progress, float fill)
    {
        using var host = new Host();
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="bar" size="1000 100"><Canvas mode="World"/><ProgressBarWithMarkers Viewport="@bar" Track="@track" Fill="@fill" Template="@marker"/>
              <object id="fill" fill="parent"><Image kind="Filled"/></object>
              <object id="track" fill="parent"><object id="marker" size="10 10"><ProgressBarMarker Content="@marker"/></object></object>
            </object>
            """), null);
        var bar = root.GetComponent<ProgressBarWithMarkers>()!;
        // Values are evenly spaced but places are not, so the fill is interpolated between
        // neighbours: 15 lies halfway from 10 to 20 and gives (0.2 + 0.5) / 2 = 0.35. Below the
        // first marker it starts from 0, and 35, past the last one, fills the bar.
        foreach (var (value, place) in new[] { (10, 0.2f), (20, 0.5f), (30, 0.9f) })
        {
            var marker = bar.AddMarker();
            marker.Value = value;
            marker.SceneObject.Rect.AnchorMin = marker.SceneObject.Rect.AnchorMax = new(place, 0.5f);
        }
        bar.SetProgress(progress);
        bar.Refresh();
        host.Step();
        host.Step();
        Assert.Equal(fill, root.GetComponentInChildren<Image>()!.FillAmount, 0.001f);
        // Integer division counts the markers reached: 15 / 10 = 1, and 35 / 10 = 3. In this
        // template a reached marker is Claimed without a click.
        Assert.Equal(progress / 10, bar.Markers.Count(x => x.ProgressBarMarkerState == ProgressBarMarkerState.Claimed));
    }

    /// <summary>
    /// Source for the bindings; SetProperty announces a change of value.
    /// </summary>
    private sealed class Stretch : ObservableComponent
    {
        private float from;
        private float to;

        public float From { get => from; set => SetProperty(ref from, value); }
        public float To { get => to; set => SetProperty(ref to, value); }
    }

    [Fact]
    public void A_bar_runs_from_one_value_to_another_once_for_all_changes_of_a_frame()
    {
        using var host = new Host();
        var model = new SceneObject("Model").AddComponent<Stretch>();
        (model.From, model.To) = (0.2f, 0.6f);
        // The bar is copied beneath the model, where its bindings find From and To.
        var bar = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="bar"><Image kind="Filled"/><ProgressBarRangeEvent m_ProgressBar="@bar" m_FromBinding="From" m_ToBinding="To" m_AnimTime="0.4"/></object>
            """), model.Transform).GetComponent<Image>()!;
        host.Run(0.1);
        Assert.InRange(bar.FillAmount, 0.21f, 0.59f);
        host.Run(0.5);
        Assert.Equal(0.6f, bar.FillAmount);

        (model.From, model.To) = (0.9f, 0.1f);
        host.Run(0.05);
        // From and To change one after the other in the same frame. Early in the 0.4 seconds the
        // fill is still near the new start, 0.9, so the run began with both new values.
        Assert.InRange(bar.FillAmount, 0.5f, 0.9f);
        host.Run(0.5);
        Assert.Equal(0.1f, bar.FillAmount);
    }
}
