using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>
/// The game's window on the desktop: passes input to the host, runs its frames, and shows what it drew. The game doesn't use this class
/// but <see cref="Display"/>, <see cref="InputQueue"/>, <see cref="Clipboard"/> and <see cref="TextEntry"/>.
/// </summary>
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>Interval at which network answers are handled while the game is paused.</summary>
    private const int RestingMilliseconds = 100;

    /// <summary>After this long without input, a player who is in another window is assumed not to watch the game.</summary>
    private const double SecondsUntilLeft = 15;

    /// <summary>After this long without input, only slow things such as clouds move, for which half as many frames are enough.</summary>
    private const double SecondsUntilCalm = 30;

    /// <summary>Frames a second.</summary>
    private const int PaceWhenLeft = 2, PaceWithoutFocus = 10, PaceWhenCalm = 12, PaceOfFilms = 24;

    private static readonly TimeSpan precision = TimeSpan.FromMilliseconds(2);

    /// <summary>
    /// Locked while a window is open, because the window library crashes if two threads use it at once. Tests that run in parallel wait for each other.
    /// </summary>
    private static readonly object libraryLock = new();

    /// <summary>The part of the desktop's height and width that a first window takes.</summary>
    private const float PartOfDesktop = 0.9f;

    /// <summary>The greatest width of a first window, divided by its height.</summary>
    private const float WidestShape = 16 / 9f;

    private readonly Host host;
    private readonly WindowOptions options;
    private readonly WindowPlace place;
    private readonly Display display;
    private readonly TextEntry textEntry;
    private readonly WindowInput input;
    private readonly FramePacer pacer;
    private SDL_Window* window;
    private readonly Dictionary<CursorKind, nint> cursors = [];
    private CursorKind cursor;
    private WindowSurface? surface;
    private Viewport viewport;
    private bool isSizeNew;
    private bool isDisposed;

    /// <summary>True if other windows cover all of it, as far as the desktop reports this.</summary>
    private bool isHidden;

    /// <summary>The desktop tells how the window is now. After several changes in a row that may be outdated, and is no reason for another one.</summary>
    private bool isToldFullScreen;
    private long lastInput = Stopwatch.GetTimestamp();

    /// <summary>The surface is new or resized and holds no picture yet.</summary>
    private bool isSurfaceNew;

    /// <summary>The desktop may have lost what the window showed.</summary>
    private bool isExposed;
    private bool isInFrame;
    private GCHandle self;
    private Exception? failure;
    private Action<Texture>? wantsPicture;

    /// <exception cref="NoDisplayException">There is no display to open a window on.</exception>
    public GameWindow(Host host, WindowOptions? options = null)
    {
        this.host = host;
        this.options = options ?? new();
        place = new(this.options is { Offscreen: false, Size: null } ? this.options.PlaceFile : null);
        pacer = new(Sleep);
        display = host.Part<Display>();
        display.RepaintsAll = this.options.RepaintsAll;
        textEntry = host.Part<TextEntry>();
        input = new(host.Part<InputQueue>());

        Monitor.Enter(libraryLock);
        SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        if (this.options.Offscreen)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        // The click that brings the window to the front already counts.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        // A pen is already reported as a mouse; if it were reported as a finger too, each tap would count twice.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");
        // The game shows unfinished words itself, in the field where they are typed.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // Otherwise some desktops switch their effects off while the game is open.
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            Monitor.Exit(libraryLock);
            throw new NoDisplayException(SDL_GetError() ?? "no reason given");
        }

        try
        {
            Open(this.options.Painting);
        }
        catch
        {
            Close();
            Quit();
            throw;
        }

        input.HasTimes = SDL_GetCurrentVideoDriver() != "x11";
        self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&WhileDragged, GCHandle.ToIntPtr(self));

        var clipboard = host.Part<Clipboard>();
        clipboard.Read = () => SDL_GetClipboardText() ?? "";
        clipboard.Write = text => SDL_SetClipboardText(text);
        textEntry.Changed += TellTextEntry;
        display.IsFullScreen = this.options.FullScreen;
        display.FullScreenChanged += SetFullScreen;
        IsOpen = true;

        // Otherwise the window might show random pixels until the first screen is drawn.
        Show(null);
    }

    /// <summary>False as soon as the player or the game has closed it.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>The picture that the desktop shows for the window.</summary>
    public Texture? Icon
    {
        get;
        set
        {
            field = value;
            ShowIcon();
        }
    }

    /// <summary>What the frames are painted with, in words for the log.</summary>
    public string PaintsWith => surface?.Description ?? "nothing";

    /// <summary>Runs the game until the player closes the window or <see cref="RequestClose"/> is called.</summary>
    public void Run()
    {
        host.WaitsForBackgroundWork = false;
        while (IsOpen)
        {
            var seconds = pacer.Next(Pace);
            RunFrame(seconds);
            if (host.IsSuspended)
                SDL_WaitEventTimeout(null, RestingMilliseconds);
        }
    }

    /// <summary>
    /// Frames a second at the moment. There are fewer while other windows cover this one or the player works in another. Without a graphics card,
    /// there are also fewer after some seconds without input. Any input, even a pointer that moves over the window, brings back the full number at once.
    /// </summary>
    internal int Pace => Math.Min(host.Time.TargetFrameRate, PaceAfter(Stopwatch.GetElapsedTime(lastInput).TotalSeconds));

    /// <param name="quiet">Seconds since the last input.</param>
    private int PaceAfter(double quiet)
    {
        // Not every desktop reports that a window is covered.
        var isUnseen = isHidden || !display.HasFocus && quiet > SecondsUntilLeft;
        if (isUnseen && !display.PlaysByItself)
            return PaceWhenLeft;
        if (isUnseen || !display.HasFocus && quiet > 1)
            return PaceWithoutFocus;
        if (display.HasGpu || display.StaysAwake || quiet <= 3)
            return int.MaxValue;
        return quiet > SecondsUntilCalm && !display.PlaysByItself ? PaceWhenCalm : PaceOfFilms;
    }

    /// <summary>Sleeps until the next frame. The last 2 ms use a precise wait, or frames would stutter.</summary>
    private void Sleep(TimeSpan time)
    {
        var start = Stopwatch.GetTimestamp();
        host.Idle(time - precision);
        if (time - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } left)
            SDL_DelayPrecise((ulong)left.TotalNanoseconds);
    }

    /// <summary>One frame: input, the host's steps, and the picture.</summary>
    public void RunFrame(double seconds)
    {
        TakeEvents();
        if (failure is { } thrown)
            ExceptionDispatchInfo.Throw(thrown);
        if (!IsOpen)
            return;
        KeepAwake();

        if (host.IsSuspended)
            host.Step(seconds);
        else
            Show(seconds);
        ShowCursor();
        IsOpen &= !display.IsClosing;
    }

    private void ShowCursor()
    {
        var wanted = host.Part<EventSystem>().Cursor;
        if (wanted == cursor)
            return;
        cursor = wanted;
        if (!cursors.TryGetValue(wanted, out var shape))
        {
            shape = (nint)SDL_CreateSystemCursor(wanted switch
            {
                CursorKind.Hand => SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER,
                CursorKind.Caret => SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT,
                CursorKind.Waiting => SDL_SystemCursor.SDL_SYSTEM_CURSOR_PROGRESS,
                _ => SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT,
            });
            cursors.Add(wanted, shape);
        }
        SDL_SetCursor((SDL_Cursor*)shape);
    }

    private void KeepAwake()
    {
        if (SDL_ScreenSaverEnabled() != display.StaysAwake)
            return;
        if (display.StaysAwake)
            SDL_DisableScreenSaver();
        else
            SDL_EnableScreenSaver();
    }

    /// <summary>Passes a picture of the whole window to the caller's method: at once, or after the frame that is being drawn.</summary>
    public void TakePicture(Action<Texture> use)
    {
        wantsPicture = use;
        if (!isInFrame)
            Show(null);
    }

    /// <summary>Whether the window shows anything beside the screen.</summary>
    public bool HasSurroundings => surface is { HasSurroundings: true };

    /// <summary>Paints what is beside the screen again; the new picture fades in.</summary>
    public void RepaintSurroundings() => surface?.RepaintSurroundings();

    /// <summary>Waits until everything is really drawn, for measuring times.</summary>
    public void WaitForGpu() => surface?.Context?.Flush(submit: true, synchronous: true);

    /// <summary>Ends <see cref="Run"/> after this frame.</summary>
    public void RequestClose() => IsOpen = false;

    public void Dispose()
    {
        if (isDisposed)
            return;
        isDisposed = true;
        IsOpen = false;
        place.Save();
        textEntry.Changed -= TellTextEntry;
        display.FullScreenChanged -= SetFullScreen;
        SDL_RemoveEventWatch(&WhileDragged, GCHandle.ToIntPtr(self));
        self.Free();
        var clipboard = host.Part<Clipboard>();
        clipboard.Read = null;
        clipboard.Write = null;
        foreach (var shape in cursors.Values)
            SDL_DestroyCursor((SDL_Cursor*)shape);
        cursors.Clear();
        Close();
        Quit();
    }

    private static void Quit()
    {
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        Monitor.Exit(libraryLock);
    }

    private void Open(RenderBackend painting)
    {
        var choice = painting == RenderBackend.Best && options.ChoiceFile is { } file ? new PaintingBenchmark(file) : null;
        var known = choice?.Read();
        if (known == RenderBackend.Memory)
            painting = RenderBackend.Memory;
        if (painting != RenderBackend.Memory)
        {
            OpenGlSurface.SetPixelFormat();
            var reason = Create(SDL_WindowFlags.SDL_WINDOW_OPENGL) ? "" : SDL_GetError() ?? "";
            surface = window == null ? null : OpenGlSurface.TryCreate(window, out reason);
            if (surface is null)
            {
                if (painting == RenderBackend.OpenGl)
                    throw new InvalidOperationException($"There is no OpenGL to paint with ({reason}). Leave the choice to the game, or paint in memory.");
                Log.Info($"No OpenGL here ({reason}); painting in memory.");
                Close();
            }
        }

        if (known is null && surface is { HasGpu: false, Context: { } context } && choice?.Measure(context) == RenderBackend.Memory)
            Close();
        if (surface is null)
        {
            if (!Create(0))
                throw new NoDisplayException(SDL_GetError() ?? "no window could be made");
            surface = new MemorySurface(window);
        }
        surface.PaintSurroundings = display.Surroundings = options.Surroundings;
        display.SetContext(surface.Context, surface.HasGpu);
        FitSurface();
        Log.Info($"The window paints with {surface.Description}.");
    }

    private bool Create(SDL_WindowFlags kind)
    {
        var (width, height) = options.Size ?? place.Size ?? DefaultSize();
        var flags = kind | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (options.FullScreen)
            flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        window = SDL_CreateWindow(options.Title, width, height, flags);
        if (window == null)
            return false;
        SDL_SetWindowMinimumSize(window, 270, 480);
        if (!options.FullScreen)
            place.Apply(window);
        ShowIcon();
        return true;
    }

    private void Close()
    {
        display.SetContext(null);
        surface?.Dispose();
        surface = null;
        if (window != null)
            SDL_DestroyWindow(window);
        window = null;
    }

    /// <summary>
    /// Returns nine tenths of the desktop, but no wider than backgrounds are painted. On an upright desktop, it has the shape of the highest screen.
    /// </summary>
    private (int Width, int Height) DefaultSize()
    {
        if (options.Offscreen)
            return (540, 1170);
        SDL_Rect desktop;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &desktop))
            return (540, 1170);
        var height = (int)(desktop.h * PartOfDesktop);
        var width = desktop.w > desktop.h
            ? MathF.Min(desktop.w * PartOfDesktop, height * WidestShape)
            : MathF.Min(desktop.w, height * GameScreen.Width / GameScreen.MaxHeight);
        return ((int)width, height);
    }

    private void ShowIcon()
    {
        if (Icon is not { IsValid: true } icon)
            return;
        fixed (byte* pixels = icon.ReadPixels())
        {
            var copy = SDL_CreateSurfaceFrom((int)icon.Width, (int)icon.Height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)pixels, (int)icon.Width * 4);
            SDL_SetWindowIcon(window, copy);
            SDL_DestroySurface(copy);
        }
    }

    /// <summary>Returns the surface for the next frame, after adapting it to a changed window size or replacing one that was lost.</summary>
    private WindowSurface ReadySurface()
    {
        if (surface!.IsLost)
        {
            Log.Warning($"Lost {surface.Description}; starting it again.");
            Close();
            Open(options.Painting);
        }
        else if (isSizeNew || host.Part<GameScreen>().IsOutgrown)
        {
            FitSurface();
        }
        return surface!;
    }

    /// <summary>
    /// Keeps the game running while the player drags the window or its edge. Some desktops block the thread meanwhile,
    /// and only call this method to request a new picture.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool WhileDragged(nint window, SDL_Event* happened)
    {
        const int isBeingDragged = 1;
        if (happened->Type != SDL_EventType.SDL_EVENT_WINDOW_EXPOSED || happened->window.data1 != isBeingDragged
            || GCHandle.FromIntPtr(window).Target is not GameWindow { isInFrame: false, failure: null, IsOpen: true } game)
            return true;
        try
        {
            game.isSizeNew = true;
            game.Show(game.pacer.Next(game.host.Time.TargetFrameRate));
        }
        catch (Exception e)
        {
            // An exception can't pass through the window library, so the next frame throws it.
            game.failure = e;
        }
        return true;
    }

    /// <summary>Shows a new picture in the window: runs a whole frame or, without a time, only draws the current state.</summary>
    private void Show(double? seconds)
    {
        var surface = ReadySurface();
        display.DrawOn(surface.Begin(), surface.ScreenSize, isSurfaceNew);
        isSurfaceNew = false;
        isInFrame = true;
        isExposed |= surface.FadeSurroundings(seconds ?? 0);
        try
        {
            if (seconds is { } length)
                host.Step(length);
            else
                display.DrawFrame();
        }
        finally
        {
            isInFrame = false;
            display.DrawOn(null);
        }
        if (display.DirtyRegion.IsEmpty && wantsPicture is null && !isExposed)
            return;
        surface.Finish(isExposed ? null : display.DirtyRegion.Rects);
        isExposed = false;
        if (wantsPicture is { } use)
        {
            wantsPicture = null;
            using var picture = surface.Read();
            use(picture);
        }
        surface.Show();
    }

    private void FitSurface()
    {
        isSizeNew = false;
        isSurfaceNew = isExposed = true;
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        viewport = Viewport.Fit(width, height);
        var screen = host.Part<GameScreen>();
        screen.FitTo(viewport.Width, viewport.Height, viewport.Left / viewport.PixelsPerUnit);
        surface!.Resize(Math.Max(1, width), Math.Max(1, height), viewport.With(screen.Beside), screen.Area.Width,
            coversSides: host.Time.Frame > 0 && !screen.SidesShineThrough);
        screen.PixelsPerUnit = surface.PixelsPerUnit;
        (input.Viewport, input.Beside) = (viewport, screen.Beside);
        input.WindowPixels = new(width, height);
        input.Density = SDL_GetWindowPixelDensity(window) is > 0 and var density ? density : 1;
    }

    private void TakeEvents()
    {
        input.StartFrame(SDL_GetTicksNS());
        SDL_Event happened;
        while (SDL_PollEvent(&happened))
        {
            switch (happened.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT:
                case SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    IsOpen = false;
                    return;
                case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                    isSizeNew = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MOVED:
                case SDL_EventType.SDL_EVENT_WINDOW_RESIZED:
                    place.Follow(window);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED:
                    isHidden = true;
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    (isExposed, isHidden) = (true, false);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                case SDL_EventType.SDL_EVENT_DID_ENTER_BACKGROUND:
                    host.Suspend(true);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                case SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                case SDL_EventType.SDL_EVENT_DID_ENTER_FOREGROUND:
                    host.Suspend(false);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                    display.SetFocus(true);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    display.SetFocus(false);
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN when happened.key.scancode == SDL_Scancode.SDL_SCANCODE_F11 && !happened.key.repeat:
                    display.IsFullScreen = !display.IsFullScreen;
                    continue;
                case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN:
                case SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN:
                    isToldFullScreen = true;
                    display.IsFullScreen = happened.Type == SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN;
                    isToldFullScreen = false;
                    break;
                case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !happened.adevice.recording:
                    host.Part<Mixer>().OpenDevice();
                    break;
            }
            if (happened.Type is >= SDL_EventType.SDL_EVENT_KEY_DOWN and < SDL_EventType.SDL_EVENT_CLIPBOARD_UPDATE
                or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED)
            {
                lastInput = Stopwatch.GetTimestamp();
            }
            input.Take(happened);
        }
    }

    private void SetFullScreen(bool isFull)
    {
        if (!isToldFullScreen)
            SDL_SetWindowFullscreen(window, isFull);
    }

    private void TellTextEntry()
    {
        if (!textEntry.IsOn)
        {
            SDL_StopTextInput(window);
            return;
        }

        var topLeft = viewport.ToWindow(new(textEntry.Area.X, textEntry.Area.YMax)) / input.Density;
        var size = textEntry.Area.Size * (viewport.PixelsPerUnit / input.Density);
        var area = new SDL_Rect { x = (int)topLeft.X, y = (int)topLeft.Y, w = (int)size.X, h = (int)size.Y };
        SDL_SetTextInputArea(window, &area, (int)(textEntry.Caret * viewport.PixelsPerUnit / input.Density));
        if (!SDL_TextInputActive(window))
            SDL_StartTextInput(window);
    }
}
