using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>Where a window was when it was closed, so that the next one opens there.</summary>
internal sealed unsafe class WindowPlace
{
    /// <summary>This much of a window must be on a desktop, or the player couldn't drag it.</summary>
    private const int MinVisible = 120;

    private readonly string? file;
    private SDL_Rect? place;
    private bool isMaximized;

    public WindowPlace(string? file)
    {
        this.file = file;
        Read();
    }

    public (int Width, int Height)? Size => place is { } known ? (known.w, known.h) : null;

    /// <summary>
    /// Moves a new window to the stored place, or to the nearest one on the main desktop if the former is gone.
    /// If there is too little room, the window gets smaller.
    /// </summary>
    public void Apply(SDL_Window* window)
    {
        if (place is not { } known || (FindDesktop(known) ?? MainDesktop()) is not { } desktop)
            return;
        SDL_GetWindowSize(window, &known.w, &known.h);
        int top, left, bottom, right;
        if (SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right))
            desktop = new() { x = desktop.x + left, y = desktop.y + top, w = desktop.w - left - right, h = desktop.h - top - bottom };
        var fitting = Fit(known, desktop);
        if ((fitting.w, fitting.h) != (known.w, known.h))
            SDL_SetWindowSize(window, fitting.w, fitting.h);
        SDL_SetWindowPosition(window, fitting.x, fitting.y);
        if (isMaximized)
            SDL_MaximizeWindow(window);
    }

    /// <summary>Notes the window's place. While it fills the desktop or is minimised, the place to which it will return is kept.</summary>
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
            DataFolder.WriteSafely(file, System.Text.Encoding.UTF8
                .GetBytes(string.Create(CultureInfo.InvariantCulture, $"{now.x} {now.y} {now.w} {now.h}{(isMaximized ? " maximized" : "")}")));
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

    /// <summary>Returns a place for the window completely on the desktop, at its former size if there is room.</summary>
    internal static SDL_Rect Fit(SDL_Rect window, SDL_Rect desktop)
    {
        var (width, height) = (Math.Min(window.w, desktop.w), Math.Min(window.h, desktop.h));
        return new()
        {
            x = Math.Clamp(window.x, desktop.x, desktop.x + desktop.w - width),
            y = Math.Clamp(window.y, desktop.y, desktop.y + desktop.h - height),
            w = width,
            h = height,
        };
    }

    private static SDL_Rect? MainDesktop()
    {
        SDL_Rect free;
        return SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &free) ? free : null;
    }

    /// <summary>Returns the desktop that contains the largest part of the window, or null.</summary>
    private static SDL_Rect? FindDesktop(SDL_Rect place)
    {
        using var displays = SDL_GetDisplays();
        var (most, found) = (0L, (SDL_Rect?)null);
        for (var i = 0; displays is not null && i < displays.Count; i++)
        {
            SDL_Rect free, seen;
            if (SDL_GetDisplayUsableBounds(displays[i], &free) && SDL_GetRectIntersection(&place, &free, &seen) && seen.w >= MinVisible
                && seen.h >= MinVisible && (long)seen.w * seen.h > most)
            {
                (most, found) = ((long)seen.w * seen.h, free);
            }
        }
        return found;
    }
}
