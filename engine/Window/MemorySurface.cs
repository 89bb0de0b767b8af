using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>Paints into plain memory and copies it to the window, where there is no OpenGL.</summary>
internal sealed unsafe class MemorySurface(SDL_Window* window) : WindowSurface
{
    private readonly List<SDL_Rect> shown = [];
    private SDL_Surface* former;
    private SKSurface? screen;
    private SDL_Surface* source;
    private SDL_Surface* bars;

    public override string Description => "plain memory";

    public override SKSizeI ScreenSize => SoftwareSize;

    public override SKSurface Begin() => screen!;

    public override void Finish(IReadOnlyList<SKRectI>? parts)
    {
        var target = SDL_GetWindowSurface(window);
        if (target == null)
            throw new InvalidOperationException($"The window can't be drawn to: {SDL_GetError()}.");

        // Stretched parts would show their edges.
        var isNew = target != former || parts is null || ScreenSize.Width != Viewport.Width || ScreenSize.Height != Viewport.Height;
        former = target;
        shown.Clear();
        if (!isNew)
        {
            foreach (var part in parts!)
            {
                var area = new SDL_Rect { x = part.Left, y = part.Top, w = part.Width, h = part.Height };
                var spot = area with { x = area.x + Viewport.Left, y = area.y + Viewport.Top };
                SDL_BlitSurface(source, &area, target, &spot);
                shown.Add(spot);
            }
            return;
        }

        if (bars != null)
            SDL_BlitSurfaceScaled(bars, null, target, null, SDL_ScaleMode.SDL_SCALEMODE_NEAREST);
        var place = new SDL_Rect { x = Viewport.Left, y = Viewport.Top, w = Viewport.Width, h = Viewport.Height };
        SDL_BlitSurfaceScaled(source, null, target, &place, SDL_ScaleMode.SDL_SCALEMODE_LINEAR);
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
        screen = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        using var pixels = screen.PeekPixels();
        source = SDL_CreateSurfaceFrom(size.Width, size.Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888, pixels.GetPixels(), pixels.RowBytes);
        if (!HasBars)
            return;

        bars = SDL_CreateSurface(1, Height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
        using var column = SKSurface.Create(new SKImageInfo(1, Height, SKColorType.Bgra8888, SKAlphaType.Premul), bars->pixels, bars->pitch);
        PaintBars(column.Canvas);
    }

    public override void Dispose()
    {
        Free();
        base.Dispose();
    }

    private void Free()
    {
        if (source != null)
            SDL_DestroySurface(source);
        if (bars != null)
            SDL_DestroySurface(bars);
        source = bars = null;
        screen?.Dispose();
        screen = null;
    }
}
