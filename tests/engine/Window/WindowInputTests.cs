/*
 * Feeds made-up SDL events to WindowInput and checks which input events come out. The helpers
 * Mouse, Finger and Press build the events, WindowInput.Take turns them into entries of the shared
 * InputQueue, and Taken empties that queue for comparison. xUnit makes a new instance for each
 * test, so held presses, finger numbers and frame times begin afresh. Where frames matter,
 * StartFrame has to be called before the events of that frame are taken.
 */
using Nightlore.Engine;
using SDL;
using Xunit;

namespace Nightlore.Tests.Window;

public sealed class WindowInputTests
{
    private readonly InputQueue queue;
    private readonly WindowInput input;

    /// <summary>A wide window on a display of double density: the screen begins 260 pixels from the left.</summary>
    public WindowInputTests()
    {
        using var host = new Host();
        queue = host.Part<InputQueue>();
        // The bars are (1060 - 540) / 2 = 260 pixels each. Mouse points are doubled, moved by the
        // viewport and doubled again, with y going up: (265, 240) becomes pixel (530, 480), then
        // (270, 480) within the viewport, then (540, 960).
        input = new(queue) { Viewport = new(260, 0, 540, 960), WindowPixels = new(1060, 960), Density = 2 };
    }

    [Fact]
    public void The_mouse_presses_where_it_points_and_never_on_the_bars()
    {
        // The first press is on the bar and is dropped, and so is the release after it. The press
        // at 129 is pixel 258, two short of the screen.
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 100, 100);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 200, 100);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 129, 240);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240);
        input.Take(new() { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE });
        // A press that began on the screen is released even out on the bar, with a place off the
        // screen: 200 - 260 = -60 pixels gives -120.
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 100, 100);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240, SDLButton.SDL_BUTTON_RIGHT);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240, SDLButton.SDL_BUTTON_X1);

        Assert.Equal(
            [new PointerInput(PointerAction.Down, new(540, 960)), new PointerInput(PointerAction.Up, new(-120, 1520)),
                new RightClickInput(new(540, 960)), new BackInput()],
            Taken());
    }

    [Fact]
    public void A_click_that_the_window_manager_repeats_counts_once()
    {
        void Click(ulong at, ulong length)
        {
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240, at: at * 1_000_000);
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 265, 240, at: (at + length) * 1_000_000);
        }
        // Two clicks of no length, 20 ms apart, count as one, a down and an up. Below, all four
        // count: the first two are 150 ms apart, and the others, though only 40 ms lie between
        // them, lasted 40 ms each.
        Click(1000, 0);
        Click(1020, 0);
        Assert.Equal(2, Taken().Count);
        Click(2000, 0);
        Click(2150, 0);
        Click(3000, 40);
        Click(3080, 40);
        Assert.Equal(8, Taken().Count);
    }

    /// <summary>On a slow machine, a whole click is found at once and seems to have taken no time.</summary>
    [Fact]
    public void Quick_clicks_that_are_found_late_all_count()
    {
        for (var frame = 1; frame <= 2; frame++)
        {
            // The events bear the time at which their frame started, so a length of 0 is no sign
            // of a repeat here. One click and then two make three, or six events.
            input.StartFrame((ulong)frame * 80_000_000);
            for (var click = 0; click < frame; click++)
            {
                Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240, at: (ulong)frame * 80_000_000);
                Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 265, 240, at: (ulong)frame * 80_000_000);
            }
        }
        Assert.Equal(6, Taken().Count);
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 0.2)]
    public void Where_presses_have_no_times_they_may_be_as_old_as_the_last_frame(bool hasTimes, double doubt)
    {
        input.HasTimes = hasTimes;
        input.StartFrame(1_000_000_000);
        // The frames are 0.2 seconds apart. Without times, a press may have come at any moment
        // since the last frame, so that gap is its doubt.
        input.StartFrame(1_200_000_000);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 265, 240);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 71);
        Press(SDL_Scancode.SDL_SCANCODE_SPACE, ' ', SDL_Keymod.SDL_KMOD_NONE);
        Assert.Equal([doubt, doubt, doubt], Taken().Select(static x => x.Doubt));
    }

    /// <summary>Their end may never be reported.</summary>
    [Fact]
    public void All_fingers_end_when_the_player_goes_over_to_another_window()
    {
        using var host = new Host();
        var events = host.Part<EventSystem>();
        void Step()
        {
            // The constructor's host is already disposed, so the events are carried over to the
            // queue of this one before it steps.
            foreach (var happened in Taken())
                host.Part<InputQueue>().Add(happened);
            host.Step();
        }

        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 71);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 72);
        Step();
        input.Take(new() { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST });
        Step();
        Assert.Equal([true, true], events.Touches.Select(static x => x.HasEnded));
        // Finger 72 ended with the focus, so its motion counts for nothing, and finger 73 gets
        // number 0, which is free again.
        Finger(SDL_EventType.SDL_EVENT_FINGER_MOTION, 72);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 73);
        Step();
        Assert.Equal([0], events.Touches.Select(static x => x.Pointer));
    }

    [Fact]
    public void Fingers_keep_their_numbers_until_they_are_lifted()
    {
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 71);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 72);
        // Lifting 71 frees number 0, which 73 takes, while 72 keeps 1. Once cancelled, 72 is
        // unknown and its last motion is dropped.
        Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 71);
        Finger(SDL_EventType.SDL_EVENT_FINGER_MOTION, 72);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 73);
        Finger(SDL_EventType.SDL_EVENT_FINGER_CANCELED, 72);
        Finger(SDL_EventType.SDL_EVENT_FINGER_MOTION, 72);

        Assert.Equal(
            [(PointerAction.Down, 0), (PointerAction.Down, 1), (PointerAction.Up, 0), (PointerAction.Move, 1),
                (PointerAction.Down, 0), (PointerAction.Cancel, 1)],
            Taken().Cast<PointerInput>().Where(static x => x.IsFinger).Select(press => (press.Action, press.Pointer)));
    }

    [Fact]
    public void Keys_go_by_what_is_printed_on_them_and_escape_goes_back()
    {
        Press(SDL_Scancode.SDL_SCANCODE_Q, 'a', SDL_Keymod.SDL_KMOD_LSHIFT);
        // What is printed decides where it names a key, so 'a' at the Q place is A. Otherwise the
        // place decides: 0x44F at the Z place gives Z.
        Press(SDL_Scancode.SDL_SCANCODE_Z, 0x44F, SDL_Keymod.SDL_KMOD_NONE);
        Press(SDL_Scancode.SDL_SCANCODE_F5, 0, SDL_Keymod.SDL_KMOD_NONE);
        Press(SDL_Scancode.SDL_SCANCODE_ESCAPE, 0x1B, SDL_Keymod.SDL_KMOD_NONE);

        Assert.Equal(
            [new KeyInput(Key.A, true, KeyModifiers.Shift), new KeyInput(Key.Z, true), new KeyInput(Key.F5, true), new BackInput()],
            Taken());
    }

    [Fact]
    public void A_composition_counts_rare_characters_as_strings_do()
    {
        // The first character takes two UTF-16 units, so a start of 1 character becomes index 2.
        // The negative values below become 0.
        Assert.Equal(new CompositionInput("𠮷野家", 2, 1), WindowInput.Composition("𠮷野家", 1, 1));
        Assert.Equal(new CompositionInput("かな", 0, 0), WindowInput.Composition("かな", -1, -1));
    }

    /// <summary>
    /// Each call empties the queue, so a later count in the same test leaves out what was taken
    /// before.
    /// </summary>
    private List<InputEvent> Taken()
    {
        var taken = new List<InputEvent>();
        queue.TakeAll(taken);
        return taken;
    }

    /// <summary>
    /// SDL_Event is a union whose members share the type at their start, so setting it in button
    /// also sets it for the event.
    /// </summary>
    private void Mouse(SDL_EventType type, float x, float y, SDLButton button = SDLButton.SDL_BUTTON_LEFT, ulong at = 0) =>
        input.Take(new() { button = new() { type = type, x = x, y = y, button = (byte)button, timestamp = at } });

    private void Finger(SDL_EventType type, ulong id) =>
        input.Take(new() { tfinger = new() { type = type, fingerID = (SDL_FingerID)id, x = 0.5f, y = 0.5f } });

    private void Press(SDL_Scancode place, uint printed, SDL_Keymod held) =>
        input.Take(new() { key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = place, key = (SDL_Keycode)printed, mod = held, down = true } });
}
