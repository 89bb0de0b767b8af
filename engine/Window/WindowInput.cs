using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>
/// Turns what the desktop reports into the game's input: the left mouse button and the first finger are one pointer,
/// further fingers have numbers of their own, and places are units of the screen.
/// </summary>
internal sealed class WindowInput(InputQueue queue)
{
    /// <summary>The longest time, in nanoseconds, of a click that may be reported twice.</summary>
    private const ulong LongestInstantClick = 10_000_000;
    private const ulong MaxDuplicateDelay = 100_000_000;

    /// <summary>When the window looks for events less often, clicks of any length may seem to have taken no time.</summary>
    private const ulong LongestPause = 50_000_000;

    private readonly List<SDL_FingerID?> fingers = [];
    private Vector2 mouse;
    private bool isMouseDown;
    private ulong pressedAt;
    private ulong releasedAt;
    private ulong lookedAt;

    /// <summary>Nanoseconds between the last two looks for events.</summary>
    private ulong pause;

    /// <summary>False if events have the time at which the window finds them, as on X11.</summary>
    public bool HasTimes { get; set; } = true;

    /// <summary>Pixels of the window for each unit of the desktop, on dense displays more than one.</summary>
    public float Density { get; set; } = 1;

    public Viewport Viewport { get; set; }

    /// <summary>See <see cref="GameScreen.Beside"/>.</summary>
    public float Beside { get; set; }
    public Vector2 WindowPixels { get; set; }

    /// <summary>Called in each frame before its events are taken.</summary>
    /// <param name="now">The window library's time, in nanoseconds.</param>
    public void StartFrame(ulong now) => (pause, lookedAt) = (lookedAt == 0 ? 0 : now - lookedAt, now);

    public void Take(in SDL_Event happened)
    {
        switch (happened.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when happened.motion.which != SDL_TOUCH_MOUSEID:
                mouse = FromDesktop(happened.motion.x, happened.motion.y);
                queue.Add(new PointerInput(PointerAction.Move, mouse));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when happened.button.which != SDL_TOUCH_MOUSEID:
                PressMouse(happened.button);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when happened.button.Button == SDLButton.SDL_BUTTON_LEFT && isMouseDown:
                isMouseDown = false;
                releasedAt = pause < LongestPause ? happened.button.timestamp : 0;
                queue.Add(new PointerInput(PointerAction.Up, FromDesktop(happened.button.x, happened.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                queue.Add(new WheelInput(FromDesktop(happened.wheel.mouse_x, happened.wheel.mouse_y), new(happened.wheel.x, happened.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !isMouseDown:
                queue.Add(new PointerInput(PointerAction.Cancel, mouse));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                isMouseDown = false;
                fingers.Clear();
                queue.Add(new LeaveInput());
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
            case SDL_EventType.SDL_EVENT_FINGER_UP:
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                Touch(happened.Type, happened.tfinger);
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN when happened.key.scancode is SDL_Scancode.SDL_SCANCODE_ESCAPE or SDL_Scancode.SDL_SCANCODE_AC_BACK:
                if (!happened.key.repeat)
                    queue.Add(new BackInput());
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
            case SDL_EventType.SDL_EVENT_KEY_UP:
                var key = WindowKeys.Find(happened.key);
                if (key is not (Key.Unknown or Key.Escape))
                    queue.Add(new KeyInput(key, happened.key.down, WindowKeys.Modifiers(happened.key.mod), happened.key.repeat)
                    {
                        Age = AgeOf(happened.key.timestamp), Doubt = Doubt
                    });
                break;

            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                queue.Add(new TextInput(happened.text.GetText() ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                queue.Add(Composition(happened.edit.GetText() ?? "", happened.edit.start, happened.edit.length));
                break;
        }
    }

    /// <summary>Converts the positions in unfinished text: the system counts characters, but some of them take two places in a string.</summary>
    internal static CompositionInput Composition(string text, int start, int length)
    {
        var from = Offset(text, start);
        return new(text, from, Offset(text, Math.Max(0, start) + Math.Max(0, length)) - from);
    }

    /// <summary>Returns how many seconds ago something happened, or 0 if it has no timestamp.</summary>
    private static double AgeOf(ulong timestamp) => timestamp == 0 ? 0 : Math.Max(0, (SDL_GetTicksNS() - (double)timestamp) / 1e9);

    private static int Offset(string text, int characters)
    {
        var offset = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            if (characters-- <= 0)
                break;
            offset += rune.Utf16SequenceLength;
        }
        return offset;
    }

    private double Doubt => HasTimes ? 0 : pause / 1e9;

    private void PressMouse(in SDL_MouseButtonEvent button)
    {
        if (button.Button == SDLButton.SDL_BUTTON_X1)
            queue.Add(new BackInput());
        if (button.Button is not (SDLButton.SDL_BUTTON_LEFT or SDLButton.SDL_BUTTON_RIGHT))
            return;

        mouse = FromDesktop(button.x, button.y);
        if (!IsOnScreen(mouse))
            return;
        if (button.Button == SDLButton.SDL_BUTTON_RIGHT)
        {
            queue.Add(new RightClickInput(mouse));
            return;
        }
        if (IsDuplicateClick(button.timestamp))
            return;
        isMouseDown = true;
        pressedAt = button.timestamp;
        queue.Add(new PointerInput(PointerAction.Down, mouse) { Age = AgeOf(button.timestamp), Doubt = Doubt });
    }

    /// <summary>True for the repetition of a click: some window managers report clicks that took no time, as on a touchpad, a second time.</summary>
    private bool IsDuplicateClick(ulong now) =>
        pause < LongestPause && releasedAt > 0 && releasedAt - pressedAt < LongestInstantClick && now - releasedAt < MaxDuplicateDelay;

    private void Touch(SDL_EventType type, in SDL_TouchFingerEvent touch)
    {
        var place = Viewport.ToScreen(new Vector2(touch.x, touch.y) * WindowPixels);
        var finger = fingers.IndexOf(touch.fingerID);
        if (type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            if (finger >= 0 || !IsOnScreen(place))
                return;
            finger = fingers.IndexOf(null);
            if (finger < 0)
            {
                finger = fingers.Count;
                fingers.Add(null);
            }
            fingers[finger] = touch.fingerID;
            queue.Add(new PointerInput(PointerAction.Down, place, finger) { IsFinger = true, Age = AgeOf(touch.timestamp), Doubt = Doubt });
            return;
        }

        if (finger < 0)
            return;
        var action = type switch
        {
            SDL_EventType.SDL_EVENT_FINGER_MOTION => PointerAction.Move,
            SDL_EventType.SDL_EVENT_FINGER_UP => PointerAction.Up,
            _ => PointerAction.Cancel,
        };
        if (action != PointerAction.Move)
            fingers[finger] = null;
        queue.Add(new PointerInput(action, place, finger) { IsFinger = true });
    }

    private Vector2 FromDesktop(float x, float y) => Viewport.ToScreen(new Vector2(x, y) * Density);

    private bool IsOnScreen(Vector2 place) => new Rect(-Beside, 0, GameScreen.Width + 2 * Beside, Viewport.Height / Viewport.PixelsPerUnit).Contains(place);
}
