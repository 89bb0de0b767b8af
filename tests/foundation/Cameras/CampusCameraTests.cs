/*
 * Checks how CampusCameraController answers touch, wheel, keys and calls from code, on a small map
 * built from a template in the constructor. Events go into the shared InputQueue, and Step then
 * runs one frame of the host before it calls HandleTouchInput on the controller. Results are read
 * from the MapCamera's place and zoom, and from a Tapped component that counts the clicks reaching
 * the object named thing. The camera starts above the origin, so Place begins at zero and the
 * thing lies under the middle of the screen.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Cameras;

public sealed class CampusCameraTests : IDisposable
{
    private readonly Host host = new();
    private readonly InputQueue input;
    private readonly CampusCameraController map;
    private readonly Tapped tapped;

    public CampusCameraTests()
    {
        input = host.Part<InputQueue>();
        host.Part<EventSystem>();
        // The ground has 20 cells of 3 by 4 units around the origin, so the map reaches from -30
        // to 30 across and from -40 to 40 upwards. The bounds expected in the tests follow from
        // these numbers.
        var world = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="map"><transform position="0 0 0"/><IsometricGrid id="grid" cellSize="3 4"/>
              <CampusCameraController mapCamera="@camera" cameraBounds="@ground"/>
              <object id="camera"><transform position="0 0 -100"/><Camera/><WorldTaps ground="@map"/></object>
              <object id="ground"><transform position="0 0 50"/><MapPageGround grid="@grid" cells="20"/></object>
              <object id="thing"><transform position="0 0 0"/><TapShape area="-1 -1 2 2"/></object>
            </object>
            """), null);
        map = world.GetComponent<CampusCameraController>()!;
        tapped = world.Transform.Find("thing")!.SceneObject.AddComponent<Tapped>();
        Step();
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Worked out from the current screen size on each use, so a test that calls FitTo must do so
    /// before it builds pointer events from it.
    /// </summary>
    private Vector2 Middle => host.Part<GameScreen>().Size / 2;
    private Vector2 Place => new(map.MapCamera.Transform.Position.X, map.MapCamera.Transform.Position.Y);

    /// <summary>
    /// Queues the events first, so they all belong to the one frame that follows. The controller is
    /// driven by hand after the host's step; without that call the events would pass and
    /// HandleTouchInput would not run.
    /// </summary>
    private void Step(params ReadOnlySpan<InputEvent> events)
    {
        foreach (var e in events)
            input.Add(e);
        host.Step();
        map.HandleTouchInput();
    }

    /// <summary>
    /// Presses in the middle and moves there in equal parts, one frame each, without letting go.
    /// With by = (-200, -400) and 8 steps, the first move is (-25, -50). The caller sends the Up
    /// event.
    /// </summary>
    private void Drag(Vector2 by, int steps = 8)
    {
        Step(new PointerInput(PointerAction.Down, Middle));
        for (var i = 1; i <= steps; i++)
            Step(new PointerInput(PointerAction.Move, Middle + by * i / steps));
    }

    [Fact]
    public void The_view_never_leaves_the_map()
    {
        Assert.Equal(2, map.CameraCurrentZoom, 4);
        map.LookAt(100, -100);
        // The target (100, -100) lies far outside, so the view stops at the edges: 20 * 3 / 2 = 30
        // to the right and -(20 * 4 / 2) = -40 below.
        Assert.Equal(30, map.CameraViewBounds.XMax, 3);
        Assert.Equal(-40, map.CameraViewBounds.YMin, 3);

        // Setting the zoom also moves the camera back inside its bounds.
        map.SetCameraZoom(0);
        Assert.Equal(map.CameraZoomMin, map.CameraCurrentZoom, 4);
        Assert.True(map.CameraViewBounds.XMax <= 30.001f && map.CameraViewBounds.YMin >= -40.001f);
        map.SetCameraZoom(9);
        Assert.Equal(2.5f, map.CameraCurrentZoom, 4);
    }

    [Theory]
    [InlineData(1080, 2340, 2)]
    [InlineData(1080, 2340, 1.2f)]
    [InlineData(1920, 1080, 1.6f)]
    [InlineData(1920, 1080, 2.5f)]
    public void A_drag_moves_the_map_swings_on_and_is_no_tap(float width, float height, float zoom)
    {
        host.Part<GameScreen>().FitTo(width, height);
        map.SetCameraZoom(zoom);
        Step();
        // The world point under the pointer is taken before the drag and again after it at the
        // pointer's new place. Both must agree within 0.01, whatever the screen shape and zoom.
        var held = map.MapCamera.ScreenToWorldPoint(Middle, 0);
        Drag(new(-200, -400));
        var pulled = map.MapCamera.ScreenToWorldPoint(Middle + new Vector2(-200, -400), 0);
        Assert.True(Vector2.Distance(new(held.X, held.Y), new(pulled.X, pulled.Y)) < 0.01f, $"{held} went from under the pointer to {pulled}");
        Assert.True(map.IsDragging && map.WasDragging);
        var atRelease = Place;
        // The pointer went left and down, so the camera must have gone right and up.
        Assert.True(atRelease.X > 1 && atRelease.Y > 2);

        Step(new PointerInput(PointerAction.Up, Middle + new Vector2(-200, -400)));
        Step();
        Assert.False(map.IsDragging);
        for (var i = 0; i < 60; i++)
            Step();
        // No input arrives in these frames, so a larger Y can come only from the swing after the
        // release.
        Assert.True(Place.Y > atRelease.Y);
        Assert.False(map.WasDragging);
        // The press began on the thing at the origin, so this count would be 1 if the drag were
        // also taken for a tap.
        Assert.Equal(0, tapped.Count);
    }

    /// <summary>
    /// At four frames a second, a swipe may begin, move and end in one of them. Each | is the end of a frame, and each number the place of the finger.
    /// </summary>
    [Theory]
    [InlineData("down 0, 100, 200 | 300, up 400", 400)]
    [InlineData("down 0, 150, 300, up 400", 400)]
    [InlineData("down 0, 100 | 200, up 300, down 0, 100 | up 200", 500)]
    [InlineData("down 0, up 0 | down 0, up 4", 0)]
    public void On_a_slow_machine_every_part_of_a_swipe_moves_the_map(string swipe, float pulled)
    {
        map.SetCameraZoom(2.5f);
        foreach (var frame in swipe.Split(" | "))
        {
            foreach (var step in frame.Split(", "))
            {
                // A bare number is a move. The place is the last word of the step, so "up 400" and
                // "400" both give 400 pixels to the left of the middle.
                var action = step.StartsWith("down") ? PointerAction.Down : step.StartsWith("up") ? PointerAction.Up : PointerAction.Move;
                input.Add(new PointerInput(action, Middle - new Vector2(float.Parse(step.Split(' ')[^1]), 0)));
            }
            Step();
        }
        // The origin began in the middle of the screen, so its distance from there is the whole
        // pull in pixels. Two swipes add up: 300 and then 200 make 500, and the stretch that
        // arrives with the Up event counts too.
        Assert.Equal(pulled, Vector2.Distance(Middle, map.MapCamera.WorldToScreenPoint(Vector3.Zero)), 1f);
        Step();
        Step();
        // Turns the pull from pixels into world units and asks for at least 0.1 more, which is the
        // swing after the release. With a pull of 0, slips of 0 and 4 pixels must leave the camera
        // where it was.
        Assert.Equal(pulled > 0, Place.X > pulled / map.MapCamera.PixelSize.Y * 2 * map.MapCamera.OrthographicSize + 0.1f);
        Assert.False(map.IsDragging || map.WasDragging);
    }

    [Fact]
    public void A_small_slip_is_a_tap_on_the_thing_wherever_it_is()
    {
        tapped.Transform.Position = new(3, 2, 0);
        var there = map.MapCamera.WorldToScreenPoint(tapped.Transform.Position);
        Step(new PointerInput(PointerAction.Down, there));
        // A move of 8 pixels must still count as a tap and leave the camera in place.
        Step(new PointerInput(PointerAction.Move, there + new Vector2(8, 0)));
        Step(new PointerInput(PointerAction.Up, there + new Vector2(8, 0)));
        Assert.Equal(1, tapped.Count);
        Assert.Equal(Vector2.Zero, Place);

        // The thing now covers 2 to 4 across and 1 to 3 upwards, so a tap on the origin misses it
        // and the count stays at 1.
        Step(new PointerInput(PointerAction.Down, Middle), new PointerInput(PointerAction.Up, Middle));
        Assert.Equal(1, tapped.Count);
    }

    [Fact]
    public void Two_fingers_zoom_and_the_one_that_stays_does_not_drag()
    {
        var before = map.CameraCurrentZoom;
        Step(new PointerInput(PointerAction.Down, Middle), new PointerInput(PointerAction.Down, Middle + new Vector2(300, 0), 1));
        Step(new PointerInput(PointerAction.Move, Middle + new Vector2(100, 0), 1));
        // The second finger goes from 300 to 400 pixels away from the first, and these 100 pixels
        // take the zoom from 2 to 1.8.
        Assert.Equal(before - 0.2f, map.CameraCurrentZoom, 3);

        Step(new PointerInput(PointerAction.Up, Middle + new Vector2(100, 0), 1));
        // The finger that is left travels 540 pixels, far more than a tap allows, yet the camera
        // must not move until a new press.
        for (var i = 1; i < 10; i++)
            Step(new PointerInput(PointerAction.Move, Middle + new Vector2(0, 60 * i)));
        Assert.Equal(Vector2.Zero, Place);
    }

    [Fact]
    public void The_wheel_zooms_about_the_pointer_and_keys_move()
    {
        var pointer = Middle + new Vector2(200, 300);
        map.SetCameraZoom(1.5f);
        var below = map.MapCamera.ScreenToWorldPoint(pointer, 0);
        Step(new WheelInput(pointer, new(0, 2)));
        Assert.True(map.CameraCurrentZoom > 1.5f);
        Assert.Equal(below.X, map.MapCamera.ScreenToWorldPoint(pointer, 0).X, 3);

        var before = Place;
        // The key goes down once and no release follows, so it counts as held through the next 30
        // frames.
        Step(new KeyInput(Key.Right, true));
        for (var i = 0; i < 30; i++)
            Step();
        Assert.True(Place.X > before.X + 1);
    }

    /// <summary>A message lies above the whole map, a sign only above its middle.</summary>
    [Theory]
    [InlineData("""fill="parent" """, false)]
    [InlineData("""size="300 300" """, true)]
    public void Keys_reach_the_map_unless_something_covers_it(string above, bool isReached)
    {
        ObjectCopier.Copy(host.Part<TemplateLibrary>()
            .Parse($"""<object fill="parent"><Canvas/><GraphicRaycaster/><object {above}><Image/></object></object>"""), null);
        Step();
        var before = map.CameraCurrentZoom;
        Step(new KeyInput(Key.Minus, true));
        Assert.Equal(isReached, map.CameraCurrentZoom < before);
    }

    [Fact]
    public async Task A_journey_ends_inside_and_another_one_replaces_it()
    {
        var first = map.MoveToAsync(500, 0, 1);
        Step();
        var second = map.MoveToAsync(0, 500, 0.5f);
        // No frame runs while this waits, so the first journey's task must be ended by the second
        // call itself and not by arriving.
        await first.WaitAsync(TimeSpan.FromSeconds(1));
        for (var i = 0; i < 60; i++)
            Step();
        await second.WaitAsync(TimeSpan.FromSeconds(1));
        // 500 lies beyond the map, so the journey stops at the upper limit. X stays near 0 because
        // the first journey, bound for 500, had only one frame.
        Assert.Equal(map.Pan4v.Max.Y, Place.Y, 3);
        Assert.InRange(Place.X, -1, 1);
    }

    public sealed class Tapped : Component, IPointerClick
    {
        public int Count { get; private set; }
        public void OnPointerClick(PointerEvent e) => Count++;
    }
}
