using System.Numerics;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Campus;

public sealed class CampusRoomTests
{
    [Theory]
    [InlineData("CampusClassroom")]
    [InlineData("CampusObject")]
    [InlineData("CampusPlayroom")]
    public void A_level_that_can_be_paid_is_built_with_one_press(string popup)
    {
        using var played = new PlayedScreen(popup);
        played.Until(() => played.Scene.Find<Button>("Upgrade").Interactable);
        var price = played.Scene.Text("Cost");
        played.Scene.Click("Upgrade");
        played.Until(() => played.Scene.Text("Cost") != price);
    }
}

/// <summary>The island below the campus screen's buttons.</summary>
public sealed class CampusScreenTests : IDisposable
{
    private readonly PlayedScreen played = new("Campus");
    private readonly CampusController campus;

    public CampusScreenTests()
    {
        played.Until(() => played.Current is CampusView { Controller: { IsInitialized: true } });
        campus = played.Top<CampusView>().Controller!;
        Assert.NotNull(campus.LookAt("LanternHall", 1.5f));
        played.Scene.Run(1.5);
    }

    public void Dispose() => played.Dispose();

    private Vector2 ScreenPointOf(string building) =>
        campus.CampusCamera.WorldToScreenPoint(campus.GetCampusClassroom(building)!.Transform.Position + new Vector3(0, 2.4f, 0));

    /// <summary>The note explains the letter of an amount by the next smaller one, in which a price may be given.</summary>
    [Fact]
    public void The_funds_tell_what_their_letter_is_worth()
    {
        played.Scene.MoveTo(ScreenMapping.ToScreen(played.Scene.Object("capital").Rect.TransformPoint(default), null));
        played.Scene.Run(1.5);
        played.SavePicture("campus-letter");
        played.Scene.Click("capital");
        played.Until(() => played.Current is ItemInfoSimpleView { ViewModel.ShowQuantityString: true });
        played.Scene.Run(1);
        played.SavePicture("campus-funds");
        Assert.Matches(@"\(1.+ = 1000", played.Scene.Text("OwnedText"));
    }

    [Fact]
    public void What_the_tower_still_locks_is_told_in_a_line_and_opens_nothing()
    {
        played.Game.SetFloor(1);
        played.Game.Await(played.Get<EventsService>().InitializConquestDetailsAsync(force: true));
        played.Until(() => !played.Top<CampusView>().ViewModel.IsCampAvailable);
        played.Scene.Click("Ways/Camp");
        played.Scene.Run(0.5);
        Assert.Equal((1, "Win floor 17 of the tower, and camps open."),
            (played.Scene.Find<CanvasGroup>("WarningLine").Alpha, played.Scene.Text("WarningLine/Text")));
        played.SavePicture("campus-locked");
        Assert.IsType<CampusView>(played.Current);
    }

    /// <summary>The cameras of battles above the campus must not draw it.</summary>
    [Fact]
    public void No_other_camera_sees_the_island()
    {
        var stage = new SceneObject("Stage").AddComponent<Camera>();
        var seen = campus.GetComponentsInChildren<WorldRenderer>().Where(x => (stage.CullingMask & 1 << x.SceneObject.Layer) != 0);
        Assert.Empty(seen.Select(static x => x.SceneObject.Path));
        Assert.NotEmpty(campus.Students);
    }

    /// <summary>No button covers the bubble, and the bubble covers no sign.</summary>
    [Fact]
    public void What_is_said_can_be_read()
    {
        var (heard, seconds) = (0, 0);
        for (; seconds < 120 && heard < 8; seconds++)
        {
            played.Scene.Run(1);
            foreach (var boy in campus.Students.Values.Where(x => x.IsSpeaking && campus.FreeView.Contains(x.BubblePlace)))
            {
                var corners = new Vector3[4];
                ((RectTransform)boy.Transform.Find("Above/Bubbles/Speech")!).GetWorldCorners(corners);
                var free = campus.FreeView.Grow(0.1f);
                Assert.All(corners, x => Assert.True(free.Contains(new(x.X, x.Y)), $"{boy.Character} is cut."));
                heard++;
            }
        }
        Assert.Equal(8, Math.Min(heard, 8));
    }

    [Fact]
    public void A_tap_opens_a_building_a_drag_moves_the_map_and_Enter_opens_what_is_chosen()
    {
        // Characters with a story may stand in front of the hall and take the tap.
        foreach (var boy in campus.Students.Values)
            boy.RemoveChatIfNeeded();
        var at = ScreenPointOf("LanternHall");
        played.Scene.PressAt(at);
        for (var i = 1; i <= 10; i++)
            played.Scene.MoveTo(at - new Vector2(0, 20 * i));
        played.Scene.Release();
        played.Scene.Run(1);
        Assert.IsType<CampusView>(played.Current);
        Assert.True(ScreenPointOf("LanternHall").Y < at.Y - 100);

        campus.TargetBulding = "NightKitchen";
        played.Scene.ClickAt(ScreenPointOf("LanternHall"));
        played.Scene.Run(1);
        Assert.IsType<CampusView>(played.Current);

        // A character may walk in front of the hall, so the tap is repeated.
        campus.TargetBulding = "";
        played.Until(() =>
        {
            if (played.Current is CampusView)
                played.Scene.ClickAt(ScreenPointOf("LanternHall"));
            played.Scene.Run(0.4);
            return played.Current is CampusClassroomView;
        });
        played.Scene.Run(1);
        played.Scene.Back();
        played.Until(() => played.Current is CampusView);
        played.Scene.Run(1);

        // Enter opens what the ring marks, and the ring is there again on return.
        var events = played.Game.Host.Part<EventSystem>();
        foreach (var key in new[] { Key.Tab, Key.Down, Key.Right })
        {
            var before = events.Selected;
            played.Scene.Key(key);
            Assert.NotNull(events.Selected?.GetComponent<CampusBuildingController>());
            Assert.NotSame(before, events.Selected);
            played.Scene.Run(0.5);
        }
        played.SavePicture("campus-keys");
        var chosen = events.Selected;
        played.Scene.Key(Key.Enter);
        played.Until(() => played.Current is not CampusView);
        played.Scene.Run(1);
        played.Scene.Back();
        played.Until(() => played.Current is CampusView);
        played.Scene.Run(1);
        Assert.Same(chosen, events.Selected);
        played.Scene.Key(Key.Tab);
        Assert.IsType<RectTransform>(events.Selected!.Transform);
    }

    /// <param name="room">Space beside the screen. In a wide window the buttons stand at its edge.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(996)]
    public void Whoever_has_something_to_tell_is_heard(float room)
    {
        played.Game.Host.On(FrameStep.Input, () => played.Game.Host.Part<GameScreen>().FitTo(1080, 1920, room));
        var boy = campus.Students.Values.First(static x => x.CurrentBubble == BubbleState.Talk);
        campus.CameraController.LookAt(boy.Place);
        played.Scene.Run(0.5);
        var sign = (RectTransform)boy.Transform.Find("Above/Bubbles/State")!;
        played.Scene.ClickAt(campus.CampusCamera.WorldToScreenPoint(sign.TransformPoint(new(sign.Rect.Center, 0))));
        played.Until(() => played.Current is not CampusView);
        Assert.IsType<StoryEventView>(played.Current);
    }

    [Fact]
    public void A_talk_of_whose_end_the_server_hasnt_heard_goes_on_there()
    {
        var isAway = true;
        played.Game.Trouble = (http, next) =>
        {
            if (!isAway || !http.Request.Path.Value!.EndsWith(nameof(CampusRequest), StringComparison.Ordinal))
                return next();
            http.Response.StatusCode = 500;
            return Task.CompletedTask;
        };
        var (person, talk) = played.Get<CampusService>().State!.CharacterConversations!.First();
        var view = played.Top<CampusView>().ViewModel;
        view.OpenVisualNovel((person, talk));
        played.Until(() =>
        {
            if (played.Scene.Has("OpenLog"))
                played.Scene.ClickAt(new(540, 1400));
            return Place() is not null;
        });
        Reading.Skip(played);
        played.Until(() => played.Popups.AllPinnedPopups.Any(static x => x.Popup is GenericOneButtonPopupView));
        Assert.NotNull(Place());
        isAway = false;
        played.Leave();
        view.OpenVisualNovel((person, talk));
        Reading.Skip(played);
        played.Until(() => played.Current is RewardsLootView);
        Assert.Null(Place());

        StoryPlace? Place() => played.Get<PlayerSave>().FindStoryPlace($"{person}Hako{talk + 1}");
    }

    /// <summary>In a wide window the page covers the island's right side, except for a gap in its middle.</summary>
    [Fact]
    public void In_a_wide_window_houses_on_the_right_show_their_levels_too()
    {
        played.Game.Host.On(FrameStep.Input, () => played.Game.Host.Part<GameScreen>().FitTo(1080, 1920, 996));
        foreach (var room in new[] { "MapRoom", "PillowFort" })
        {
            Assert.NotNull(campus.LookAt(room, 1));
            played.Scene.Run(3);
            played.SavePicture($"campus/level-{room}");
            var level = (RectTransform)campus.GetComponentsInChildren<CampusBuildingController>().Single(x => x.RoomName == room).Transform.Find("Sign/Level")!;
            Assert.True(level.TransformPoint(new(level.Rect.Max, 0)).X > campus.FreeView.XMax);
            Assert.Equal(1, level.SceneObject.GetComponent<CanvasGroup>()!.Alpha);
        }
    }

    [Fact]
    public void By_keys_one_comes_to_whoever_has_something_to_tell_and_to_the_cat_in_its_balloon()
    {
        var (events, cat) = (played.Game.Host.Part<EventSystem>(), campus.FlyingCat);
        cat.EndSuppressCat();
        cat.SpawnFlyingCat();
        Tween.CancelAll(cat.SceneObject);
        cat.Transform.Position = new(4, 2, cat.Transform.Position.Z);
        WalkTo(cat.SceneObject);
        for (var taps = 0; cat.HasClicksRemaining; taps++)
        {
            Assert.True(taps < 5);
            played.Scene.Key(Key.Enter);
        }
        played.Scene.Run(5);

        // The camera doesn't follow the cat once it has flown away.
        Assert.False(cat.SceneObject.ActiveSelf);
        var boy = campus.Students.Values.First(static x => x.CurrentBubble == BubbleState.Talk);
        WalkTo(boy.SceneObject);
        played.SavePicture("campus-keys-talk");
        played.Scene.Key(Key.Enter);
        played.Until(() => played.Current is StoryEventView);

        void WalkTo(SceneObject to)
        {
            for (var steps = 0; events.Selected != to; steps++)
            {
                Assert.True(steps < 20, $"Arrows never come to {to.Name}, but to {events.Selected?.Name}.");
                var way = to.Transform.Position - (events.Selected ?? campus.CampusCamera.SceneObject).Transform.Position;
                played.Scene.Key(MathF.Abs(way.X) > MathF.Abs(way.Y) ? way.X > 0 ? Key.Right : Key.Left : way.Y > 0 ? Key.Up : Key.Down);
                played.Scene.Run(0.3);
            }
        }
    }

    [Fact]
    public void What_is_built_pops_up_on_the_island()
    {
        var before = campus.ActiveBuildings.Count;
        played.Scene.Click("Ways/Build");
        played.Until(() => played.Current is CampusBuildView);
        played.Scene.Run(1);
        var build = played.Top<CampusBuildView>().GetComponentsInChildren<Button>().First(static x => x is { Name: "Build", Interactable: true });
        played.Scene.ClickAt(ScreenMapping.ToScreen(build.Transform.TransformPoint(new(build.SceneObject.Rect.Rect.Center, 0)), null));
        // If the camera is sent elsewhere meanwhile, the building still appears and input is unblocked.
        played.Until(() => campus.BlockControllerInput);
        played.Scene.Run(0.1);
        campus.LookAt("LanternHall", 1.5f);
        played.Until(() => campus.ActiveBuildings.Count == before + 1 && !campus.BlockControllerInput);
        Assert.Equal(Vector3.One, campus.ActiveBuildings[^1].Transform.LocalScale);
        Assert.Empty(played.Complaints);
    }
}
