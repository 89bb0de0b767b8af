using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>Paints into plain memory and copies the picture to the window, where there is no OpenGL or it would be slower.</summary>
internal sealed unsafe class MemorySurface(SDL_Window* window) : WindowSurface
{
    private readonly List<SDL_Rect> shown = [];
    private SDL_Surface* former;
    private SKSurface? screen;
    private SDL_Surface* backBuffer;

    /// <summary>The painted picture enlarged to its size in the window; null if it is painted at that size.</summary>
    private SDL_Surface* upscaled;
    private ImageUpscaler? upscaler;
    private SDL_Surface* around;
    private SKSurface? aroundScreen;

    public override string Description => "plain memory";

    public override SKSizeI ScreenSize => SoftwareSize;

    public override SKSurface Begin() => screen!;

    public override void Finish(IReadOnlyList<SKRectI>? parts)
    {
        var target = SDL_GetWindowSurface(window);
        if (target == null)
            throw new InvalidOperationException($"The window can't be drawn to: {SDL_GetError()}.");

        shown.Clear();
        if (target == former && parts is not null)
        {
            foreach (var part in parts)
                shown.Add(Copy(part, target));
            return;
        }
        former = target;
        if (around != null)
        {
            DrawSurroundings(aroundScreen!.Canvas);
            SDL_BlitSurface(around, null, target, null);
        }
        Copy(SKRectI.Create(ScreenSize), target);
        if (!IsLeaving || target->format != SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888)
            return;
        using var pixels = PixelsOf(target);
        using var whole = SKSurface.Create(pixels);
        DrawLeaving(whole.Canvas);
    }

    protected override SKImage? CopyScreen() => screen?.Snapshot();

    /// <summary>Copies a part of the screen and returns its place in the window.</summary>
    private SDL_Rect Copy(SKRectI part, SDL_Surface* target)
    {
        part = upscaler?.Upscale(part) ?? part;
        var area = new SDL_Rect { x = part.Left, y = part.Top, w = part.Width, h = part.Height };
        var spot = area with { x = area.x + Viewport.Left, y = area.y + Viewport.Top };
        SDL_BlitSurface(upscaled != null ? upscaled : backBuffer, &area, target, &spot);
        return spot;
    }

    public override Texture Read()
    {
        var target = SDL_GetWindowSurface(window);
        var pixels = new byte[Width * Height * 4];
        fixed (byte* start = pixels)
        {
            var copy = SDL_CreateSurfaceFrom(Width, Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)start, Width * 4);
            SDL_BlitSurface(target, null, copy, null);
            SDL_DestroySurface(copy);
        }
        return Texture.FromPixels(Width, Height, pixels);
    }

    public override void Show()
    {
        if (shown.Count == 0)
        {
            SDL_UpdateWindowSurface(window);
            return;
        }
        fixed (SDL_Rect* parts = CollectionsMarshal.AsSpan(shown))
            SDL_UpdateWindowSurfaceRects(window, parts, shown.Count);
    }

    protected override void OnResized()
    {
        Free();
        var size = SoftwareSize;
        backBuffer = SDL_CreateSurface(size.Width, size.Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
        using var pixels = PixelsOf(backBuffer);
        screen = SKSurface.Create(pixels);
        if (size.Width != Viewport.Width || size.Height != Viewport.Height)
        {
            upscaled = SDL_CreateSurface(Viewport.Width, Viewport.Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            using var larger = PixelsOf(upscaled);
            upscaler = new(pixels, larger);
        }
        if (!HasSurroundings)
            return;

        around = SDL_CreateSurface(Width, Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
        using var beside = PixelsOf(around);
        aroundScreen = SKSurface.Create(beside);
    }

    public override void Dispose()
    {
        Free();
        base.Dispose();
    }

    private static SKPixmap PixelsOf(SDL_Surface* surface) =>
        new(new SKImageInfo(surface->w, surface->h, SKColorType.Bgra8888, SKAlphaType.Premul), surface->pixels, surface->pitch);

    private void Free()
    {
        screen?.Dispose();
        screen = null;
        upscaler = null;
        aroundScreen?.Dispose();
        aroundScreen = null;
        Destroy(ref backBuffer);
        Destroy(ref upscaled);
        Destroy(ref around);
    }

    private static void Destroy(ref SDL_Surface* surface)
    {
        if (surface != null)
            SDL_DestroySurface(surface);
        surface = null;
    }
}
