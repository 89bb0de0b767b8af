using SDL;

namespace Nightlore.Engine;

/// <summary>Which of the game's keys a key of the keyboard is. Letters go by what is printed on them, the others by their place.</summary>
internal static class WindowKeys
{
    private static readonly Dictionary<SDL_Scancode, Key> byPlace = new()
    {
        [SDL_Scancode.SDL_SCANCODE_RETURN] = Key.Enter,
        [SDL_Scancode.SDL_SCANCODE_KP_ENTER] = Key.Enter,
        [SDL_Scancode.SDL_SCANCODE_ESCAPE] = Key.Escape,
        [SDL_Scancode.SDL_SCANCODE_BACKSPACE] = Key.Backspace,
        [SDL_Scancode.SDL_SCANCODE_DELETE] = Key.Delete,
        [SDL_Scancode.SDL_SCANCODE_TAB] = Key.Tab,
        [SDL_Scancode.SDL_SCANCODE_SPACE] = Key.Space,
        [SDL_Scancode.SDL_SCANCODE_LEFT] = Key.Left,
        [SDL_Scancode.SDL_SCANCODE_RIGHT] = Key.Right,
        [SDL_Scancode.SDL_SCANCODE_UP] = Key.Up,
        [SDL_Scancode.SDL_SCANCODE_DOWN] = Key.Down,
        [SDL_Scancode.SDL_SCANCODE_HOME] = Key.Home,
        [SDL_Scancode.SDL_SCANCODE_END] = Key.End,
        [SDL_Scancode.SDL_SCANCODE_PAGEUP] = Key.PageUp,
        [SDL_Scancode.SDL_SCANCODE_PAGEDOWN] = Key.PageDown,
        [SDL_Scancode.SDL_SCANCODE_GRAVE] = Key.Backquote,
        [SDL_Scancode.SDL_SCANCODE_MINUS] = Key.Minus,
        [SDL_Scancode.SDL_SCANCODE_KP_MINUS] = Key.Minus,
        [SDL_Scancode.SDL_SCANCODE_EQUALS] = Key.Plus,
        [SDL_Scancode.SDL_SCANCODE_KP_PLUS] = Key.Plus,
    };

    public static Key Find(in SDL_KeyboardEvent pressed)
    {
        if (byPlace.TryGetValue(pressed.scancode, out var key))
            return key;
        if (pressed.scancode is >= SDL_Scancode.SDL_SCANCODE_F1 and <= SDL_Scancode.SDL_SCANCODE_F12)
            return Key.F1 + (pressed.scancode - SDL_Scancode.SDL_SCANCODE_F1);

        var printed = (uint)pressed.key;
        if (printed is >= 'a' and <= 'z')
            return Key.A + (int)(printed - 'a');
        if (printed is >= '0' and <= '9')
            return Key.Digit0 + (int)(printed - '0');
        if (pressed.scancode is >= SDL_Scancode.SDL_SCANCODE_A and <= SDL_Scancode.SDL_SCANCODE_Z)
            return Key.A + (pressed.scancode - SDL_Scancode.SDL_SCANCODE_A);
        return Key.Unknown;
    }

    public static KeyModifiers Modifiers(SDL_Keymod held)
    {
        var result = KeyModifiers.None;
        if ((held & SDL_Keymod.SDL_KMOD_SHIFT) != 0)
            result |= KeyModifiers.Shift;
        if ((held & (OperatingSystem.IsMacOS() ? SDL_Keymod.SDL_KMOD_GUI : SDL_Keymod.SDL_KMOD_CTRL)) != 0)
            result |= KeyModifiers.Control;
        if ((held & SDL_Keymod.SDL_KMOD_ALT) != 0)
            result |= KeyModifiers.Alt;
        return result;
    }
}
