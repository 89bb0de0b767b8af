using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>Where a window was when it was closed, so that the next one opens there.</summary>
internal sealed unsafe class WindowPlace
{
    /// <summary>So much of a window must still lie on some desktop, or nobody could take hold of it.</summary>
    private const int LeastSeen = 120;

    private readonly string? file;
    private SDL_Rect? place;
    private bool isMaximized;

    public WindowPlace(string? file)
    {
        this.file = file;
        Read();
    }

    public (int Width, int Height)? Size => place is { } known ? (known.w, known.h) : null;

    /// <summary>Puts a new window there, unless that desktop is gone.</summary>
    public void Apply(SDL_Window* window)
    {
        if (place is not { } known || !IsSeen(known))
            return;
        SDL_SetWindowPosition(window, known.x, known.y);
        if (isMaximized)
            SDL_MaximizeWindow(window);
    }

    /// <summary>Of a window that fills the desktop, the place is kept to which it goes back.</summary>
    public void Follow(SDL_Window* window)
    {
        var flags = SDL_GetWindowFlags(window);
        isMaximized = flags.HasFlag(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED);
        if (isMaximized || flags.HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) || flags.HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED))
            return;
        SDL_Rect now;
        if (SDL_GetWindowPosition(window, &now.x, &now.y) && SDL_GetWindowSize(window, &now.w, &now.h))
            place = now;
    }

    public void Save()
    {
        if (file is null || place is not { } now)
            return;
        try
        {
            DataFolder.WriteSafely(file, System.Text.Encoding.UTF8.GetBytes(string.Create(CultureInfo.InvariantCulture, $"{now.x} {now.y} {now.w} {now.h}{(isMaximized ? " maximized" : "")}")));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Info($"The window's place can't be remembered: {e.Message}");
        }
    }

    private void Read()
    {
        try
        {
            if (file is null || !File.Exists(file))
                return;
            var words = File.ReadAllText(file).Split(' ');
            var numbers = words.Take(4).Select(static x => int.TryParse(x, CultureInfo.InvariantCulture, out var number) ? number : 0).ToArray();
            if (numbers is [var x, var y, >= 270 and var width, >= 480 and var height])
                (place, isMaximized) = (new() { x = x, y = y, w = width, h = height }, words.Length > 4);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Info($"The window opens in its first place: {e.Message}");
        }
    }

    private static bool IsSeen(SDL_Rect place)
    {
        using var displays = SDL_GetDisplays();
        for (var i = 0; displays is not null && i < displays.Count; i++)
        {
            SDL_Rect free, seen;
            if (SDL_GetDisplayUsableBounds(displays[i], &free) && SDL_GetRectIntersection(&place, &free, &seen) && seen.w >= LeastSeen && seen.h >= LeastSeen)
                return true;
        }
        return false;
    }
}
