using System.Numerics;

namespace Nightlore.Engine;

/// <summary>What the window reports, in the engine's units: 1080 wide, y upwards from the lower left.</summary>
public abstract record InputEvent
{
    /// <summary>Seconds since it happened, when the frame took it: on a busy machine that is long enough to matter in music.</summary>
    public double Age { get; init; }

    /// <summary>
    /// Seconds by which it may be older than <see cref="Age"/>, where the desktop doesn't tell when things happen: at most those since the last frame.
    /// </summary>
    public double Doubt { get; init; }
}

public enum PointerAction
{
    Move,
    Down,
    Up,

    /// <summary>The pointer left the window or the system took the press away.</summary>
    Cancel,
}

/// <summary>The left mouse button or the first finger is button 0; further fingers have further ids.</summary>
public sealed record PointerInput(PointerAction Action, Vector2 Position, int Pointer = 0, int Button = 0) : InputEvent
{
    public bool IsFinger { get; init; }
}

/// <summary>A press of the right mouse button. It presses nothing; only an <see cref="IRightClick"/> hears of it.</summary>
public sealed record RightClickInput(Vector2 Position) : InputEvent;

/// <summary>Turns of the wheel in notches: y up scrolls to earlier content, x right to later content.</summary>
public sealed record WheelInput(Vector2 Position, Vector2 Notches) : InputEvent;

public sealed record KeyInput(Key Key, bool IsDown, KeyModifiers Modifiers = KeyModifiers.None, bool IsRepeat = false) : InputEvent;

/// <summary>Finished text, as the operating system's text input gives it.</summary>
public sealed record TextInput(string Text) : InputEvent;

/// <summary>Text that is still being composed; empty when the composition ends.</summary>
public sealed record CompositionInput(string Text, int Start, int Length) : InputEvent;

/// <summary>The player has gone over to another window. What still happens to fingers, buttons and compositions isn't reported.</summary>
public sealed record LeaveInput : InputEvent;

/// <summary>Escape or the mouse's back button.</summary>
public sealed record BackInput : InputEvent;

[Flags]
public enum KeyModifiers
{
    None = 0,
    Shift = 1,

    /// <summary>Ctrl, or Command where the system uses that.</summary>
    Control = 2,
    Alt = 4,
}

public enum Key
{
    Unknown,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Enter, Escape, Backspace, Delete, Tab, Space,
    Left, Right, Up, Down, Home, End, PageUp, PageDown,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Backquote, Minus, Plus,
}
