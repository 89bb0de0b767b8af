/*
 * Tests the game window, from its place and painting to events, sound, a lost graphics context and
 * closing. Many tests make a Host, then a GameWindow on it, and step it with RunFrame; they read
 * pixels through TakePicture and At, or push SDL events for the next frame to handle. The seconds
 * passed to RunFrame drive the fades, so these can be checked midway. Where both are declared with
 * using, the window is disposed before its host.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Nightlore.Engine;
using SDL;
using Xunit;

namespace Nightlore.Tests.Window;

/// <summary>Real windows that aren't shown on the desktop.</summary>
public sealed class GameWindowTests
{
    /// <summary>All numbers are x, y, width and height.</summary>
    [Theory]
    [InlineData("100 50 540 900", "0 0 1920 1040", "100 50 540 900")]
    [InlineData("1500 300 540 1170", "0 0 1280 980", "740 0 540 980")]
    [InlineData("-200 -30 540 900", "0 24 1280 980", "0 24 540 900")]
    public void A_window_that_was_on_a_larger_desktop_fits_into_this_one(string before, string desktop, string now)
    {
        // In the second case 1500 + 540 goes past 1280, so x becomes 1280 - 540 = 740, and the
        // height of 1170 shrinks to 980, which leaves only 0 for y. In the third the desktop
        // starts at y = 24, and so must the window.
        var fitting = WindowPlace.Fit(Read(before), Read(desktop));
        Assert.Equal(now, $"{fitting.x} {fitting.y} {fitting.w} {fitting.h}");

        // A text without exactly four numbers gives an empty rectangle.
        static SDL_Rect Read(string text) =>
            text.Split(' ').Select(int.Parse).ToArray() is [var x, var y, var w, var h] ? new() { x = x, y = y, w = w, h = h } : default;
    }

    /// <summary>
    /// A window of 800 by 480 has room for a screen 480 * 1080 / 1920 = 270 wide, with (800 - 270)
    /// / 2 = 265 on each side. Both ways of painting have to pass the same checks.
    /// </summary>
    [Theory]
    [InlineData(RenderBackend.Best)]
    [InlineData(RenderBackend.Memory)]
    public void A_wide_window_shows_the_upright_screen_amid_its_surroundings(RenderBackend painting)
    {
        var painted = new List<(Rect, Rect)>();
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new()
        {
            Offscreen = true,
            Painting = painting,
            Size = (800, 480),
            Surroundings = (painter, all, screen) =>
            {
                painted.Add((all, screen));
                // Green fills only the lower half, as y grows upwards here, so the sides also tell
                // whether the surroundings are the right way up.
                painter.FillRect(new(0, 0, 800, 240), new Color(0, 1, 0));
            },
        });
        // The screen measures 1080 by 1920 units here: red fills its lower half, blue the upper
        // one.
        host.Part<Display>().Drawing += painter => painter.FillRect(new(0, 0, 1080, 960), new Color(1, 0, 0));
        host.Part<Display>().Drawing += painter => painter.FillRect(new(0, 960, 1080, 960), new Color(0, 0, 1));
        window.RunFrame(1 / 60.0);
        window.RunFrame(1 / 60.0);

        Texture? picture = null;
        // Goes through PNG so that the test has a texture of its own to check and dispose after
        // the callback.
        window.TakePicture(x => picture = Texture.Decode(x.EncodePng()));
        using var shown = picture!;

        Assert.Equal(new(800, 480), shown.Size);
        Assert.Equal(new(1080, 1920), host.Part<GameScreen>().Size);
        // At counts y from the top, so 20 is in the blue upper half and 460 in the red lower one.
        Assert.Equal(new(0, 0, 1), At(shown, 400, 20));
        Assert.Equal(new(1, 0, 0), At(shown, 400, 460));
        Assert.Equal(new(0, 0, 1), At(shown, 268, 20));
        Assert.True(At(shown, 262, 20) is { R: < 0.1f, B: < 0.15f }, "The screen is 270 pixels wide, in the middle.");
        Assert.Equal(new(0, 1, 0), At(shown, 20, 460));
        // Two frames ran, but the surroundings were painted once: the window keeps their picture
        // until it is asked to repaint them.
        Assert.Equal([(new Rect(0, 0, 800, 480), new Rect(265, 0, 270, 480))], painted);
    }

    /// <summary>
    /// The surroundings paint only the left half, while the red picture of the view covers both
    /// sides. The left edge thus shows how the two mix, and the right edge that the picture reaches
    /// all the way across.
    /// </summary>
    [Theory]
    [InlineData(RenderBackend.Best)]
    [InlineData(RenderBackend.Memory)]
    public void What_takes_the_window_is_seen_beside_the_screen_and_lets_the_surroundings_through_while_it_fades(RenderBackend painting)
    {
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new()
        {
            Offscreen = true,
            Painting = painting,
            Size = (800, 480),
            Surroundings = (painter, all, _) => painter.FillRect(all with { Width = all.Width / 2 }, new Color(0, 1, 0)),
        });
        window.RunFrame(1 / 60.0);
        var view = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object name="View"><Canvas/><TakesWindow content="@picture"/>
              <object id="picture" name="Picture" fill="parent"><CanvasGroup/><Image color="#FF0000"/><FillsWindow/></object>
            </object>
            """), null);

        (Color Left, Color Right) Look(double seconds = 1)
        {
            // A short frame lets the latest change take hold before the given seconds move the
            // fade on.
            window.RunFrame(1 / 60.0);
            window.RunFrame(seconds);
            var seen = (Color.Black, Color.Black);
            window.TakePicture(x => seen = (At(x, 2, 240), At(x, 797, 240)));
            return seen;
        }

        // These bounds depend on the length of the fade: 0.2 seconds here and 0.4 on the way back
        // must both fall near its middle.
        Assert.True(Look(0.2).Left is { R: > 0.4f and < 0.6f, G: > 0.4f and < 0.6f }, "The sides go over softly.");
        Assert.Equal((new Color(1, 0, 0), new Color(1, 0, 0)), Look());
        // The window's 480 pixels of height show 1920 units, so a pixel is 4 units. The whole
        // width is then 3200, and the 265 pixels left of the screen put its start at -1060.
        Assert.Equal(new(-1060, 0, 3200, 1920), host.Part<GameScreen>().Area);
        // The view is still active, but once it is transparent the surroundings must show through.
        view.GetComponentInChildren<CanvasGroup>()!.Alpha = 0;
        Assert.Equal(new(0, 1, 0), Look().Left);

        view.GetComponentInChildren<CanvasGroup>()!.Alpha = 1;
        Look();
        // The picture was made opaque and given a second to settle first, so this fade starts from
        // full red.
        view.SetActive(false);
        Assert.True(Look(0.4).Left is { R: > 0.4f and < 0.6f, G: > 0.4f and < 0.6f }, "And back.");
        Assert.Equal(new(0, 1, 0), Look().Left);
        Assert.Equal(new(0, 0, 1080, 1920), host.Part<GameScreen>().Area);
    }

    [Fact]
    public void The_first_picture_fills_the_whole_window_at_once()
    {
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = RenderBackend.Memory, Size = (800, 480) });
        ObjectCopier.Copy(host.Part<TemplateLibrary>()
            .Parse("""<object name="Title" fill="parent"><Canvas/><TakesWindow/><Image color="#FF0000"/><FillsWindow/></object>"""), null);
        // No time passes, so a fade would still be at its start; red at the left edge shows that
        // there is none.
        window.RunFrame(0);
        var seen = Color.Black;
        window.TakePicture(x => seen = At(x, 2, 240));
        Assert.Equal(new(1, 0, 0), seen);
    }

    [Theory]
    [InlineData(RenderBackend.Best)]
    [InlineData(RenderBackend.Memory)]
    public void Other_surroundings_appear_softly_also_in_the_midst_of_a_change(RenderBackend painting)
    {
        // The painting function reads this variable whenever it is called, so ChangeTo sets it
        // first and then asks for a repaint.
        var color = new Color(1, 0, 0);
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new()
        {
            Offscreen = true,
            Painting = painting,
            Size = (800, 480),
            Surroundings = (painter, all, _) => painter.FillRect(all, color),
        });
        window.RunFrame(1 / 60.0);

        Color After(double seconds)
        {
            window.RunFrame(seconds);
            var seen = Color.Black;
            window.TakePicture(x => seen = At(x, 20, 20));
            return seen;
        }
        void ChangeTo(Color next)
        {
            color = next;
            window.RepaintSurroundings();
        }

        ChangeTo(new(0, 1, 0));
        Assert.True(After(0.4) is { R: > 0.45f and < 0.55f, G: > 0.45f and < 0.55f });
        ChangeTo(new(0, 0, 1));
        // The new fade has to start from the mix on view, not from pure red or green: after 0.01
        // seconds both must still be above 0.4.
        Assert.True(After(0.01) is { R: > 0.4f, G: > 0.4f, B: < 0.1f }, "Nothing jumps.");
        Assert.Equal(new(0, 0, 1), After(1));
    }

    [Fact]
    public void A_narrow_window_paints_no_surroundings()
    {
        using var host = new Host { LogSink = _ => { } };
        // 270 by 480 has exactly the shape of the screen, 9 to 16, so nothing is left beside it.
        // Even an explicit request to repaint must not reach this function.
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480), Surroundings = (_, _, _) => Assert.Fail("There is no room.") });

        window.RepaintSurroundings();
        window.RunFrame(1 / 60.0);

        Assert.False(window.HasSurroundings);
    }

    [Fact]
    public void A_lost_graphics_card_is_started_again_and_pictures_on_it_are_drawn_anew()
    {
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480) });
        var display = host.Part<Display>();
        Assert.NotNull(display.Context);
        using var kept = new RenderTexture(100, 100);
        kept.Begin(new Color(1, 0, 0));
        kept.End();

        // Abandoning the context stands for the loss of the card. The next frame has to replace
        // it, which is why Context is read anew below.
        display.Context.AbandonContext();
        window.RunFrame(1 / 60.0);

        Assert.False(display.Context.IsAbandoned);
        Assert.False(kept.IsValid);
        // The contents went with the old context, but the same object can be painted again after a
        // new Begin.
        kept.Begin(new Color(0, 1, 0));
        kept.End();
        Assert.Equal(new(0, 1, 0), At(kept, 5, 5));
    }

    [Fact]
    public void Without_a_card_the_faster_way_is_measured_once_and_remembered()
    {
        using var host = new Host { LogSink = _ => { } };
        var file = host.Part<DataFolder>().PathOf("painting.txt");
        // Opens and closes a window on each call, so that the choice passes to the next one by the
        // file.
        string Open()
        {
            using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480), ChoiceFile = file });
            window.RunFrame(1 / 60.0);
            return window.PaintsWith;
        }

        var first = Open();
        // The result depends on the machine. With a graphics card no file is written; otherwise
        // there is one, and it names Memory just when plain memory was chosen.
        Assert.Equal(!first.StartsWith("the graphics card"), File.Exists(file));
        Assert.Equal(first == "plain memory", File.Exists(file) && File.ReadAllText(file) == nameof(RenderBackend.Memory));
        Assert.Equal(first, Open());
        // A remembered choice is taken as it stands, so this text decides, whatever the first
        // window chose.
        DataFolder.WriteSafely(file, "Memory"u8);
        Assert.Equal("plain memory", Open());
    }

    [Fact]
    public void Forgotten_textures_on_the_card_are_freed_by_the_games_thread()
    {
        using var host = new Host { LogSink = _ => { } };
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480) });
        // A method of its own, so that no local of this test keeps the texture alive during the
        // collection.
        Forget();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // Finalizers run on a thread of their own; the frame on this thread then has to free what
        // they left over.
        window.RunFrame(1 / 60.0);
        Assert.Equal(0, host.Part<Display>().GpuMemory.Count);

        static void Forget()
        {
            var texture = new RenderTexture(100, 100);
            texture.Begin();
            texture.End();
        }
    }

    [Fact]
    public void A_window_closed_while_something_loads_ends_the_game_cleanly()
    {
        // Declared without using, because the order matters: the task ends only after window and
        // host are disposed, and the rest of it must still run then.
        var host = new Host { LogSink = _ => { } };
        var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480) });
        var loading = new TaskCompletionSource();
        var isCancelled = false;
        async Task LoadAsync()
        {
            using var ended = host.ExitToken.Register(() => isCancelled = true);
            await loading.Task;
        }
        LoadAsync().Forget();
        // Asks to close during the first update, so that Run returns while the task is still
        // waiting.
        host.On(FrameStep.Update, window.RequestClose);

        window.Run();
        window.Dispose();
        host.Dispose();
        loading.SetResult();

        Assert.True(isCancelled);
    }

    [Fact]
    public unsafe void F11_twice_within_one_frame_changes_nothing_for_good()
    {
        using var host = new Host();
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480), Painting = RenderBackend.Memory });
        // Both presses are told as changes, and the late answers of the desktop repeat them. What
        // counts is that the last entry is false, so the window doesn't stay in full screen.
        var changes = new List<bool>();
        host.Part<Display>().FullScreenChanged += changes.Add;
        var key = new SDL_Event { key = new() { type = SDL_EventType.SDL_EVENT_KEY_DOWN, scancode = SDL_Scancode.SDL_SCANCODE_F11, down = true } };
        // SDL copies the event into its queue, so the same one can be pushed twice before a frame
        // handles either.
        SDL3.SDL_PushEvent(&key);
        SDL3.SDL_PushEvent(&key);
        for (var i = 0; i < 10; i++)
            window.RunFrame(1 / 60.0);
        // The desktop tells of both only afterwards.
        Assert.Equal([true, false, true, false], changes);
    }

    [Fact]
    public unsafe void A_loudspeaker_that_comes_later_is_used()
    {
        using var host = new Host();
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480), Painting = RenderBackend.Memory });
        // The dummy driver needs no sound hardware. It has to be chosen before the frame that
        // handles the new device.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy");
        var found = new SDL_Event { adevice = new() { type = SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED } };
        SDL3.SDL_PushEvent(&found);
        window.RunFrame(1 / 60.0);
        var mixer = host.Part<Mixer>();
        Assert.True(mixer.HasDevice);
        // Closed while this window still keeps other threads from using the library.
        mixer.Dispose();
    }

    [Fact]
    public void Windows_of_two_threads_take_turns()
    {
        var happened = new List<string>();
        // Set when the second thread is about to open its window. The first waits for that and
        // then runs 100 frames, which gives the other time to intrude if nothing holds it back.
        using var isNext = new ManualResetEventSlim();
        var other = new Thread(() =>
        {
            using var host = new Host { LogSink = _ => { } };
            isNext.Set();
            using var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480) });
            happened.Add("the second opens");
        });
        using (var host = new Host { LogSink = _ => { } })
        using (var window = new GameWindow(host, new() { Offscreen = true, Size = (270, 480) }))
        {
            other.Start();
            isNext.Wait();
            for (var frames = 0; frames < 100; frames++)
                window.RunFrame(1 / 60.0);
            // Added before the window is disposed, so the other entry follows it only if the
            // second constructor really waits. The same waiting keeps the two threads from
            // changing the list at once.
            happened.Add("the first closes");
        }
        other.Join();
        Assert.Equal(["the first closes", "the second opens"], happened);
    }

    /// <summary>Typing as in Japanese: the syllables appear first, then the chosen word.</summary>
    [Fact]
    public void What_the_system_composes_is_seen_in_the_field_until_it_is_text()
    {
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (540, 1170) });
        var field = host.Part<GalleryPages>().Open("Text fields").GetComponentInChildren<TextField>()!;
        field.Focus();
        window.RunFrame(1 / 60.0);

        Send(SDL_EventType.SDL_EVENT_TEXT_EDITING, "にほん");
        // While something is composed the label shows the syllables, but the text of the field
        // stays empty.
        Assert.Equal(("", "にほん"), (field.Text, field.Label.Text));
        Assert.InRange(host.Part<TextEntry>().Caret, 60, 200);
        // Ends the composition, so that the syllables don't remain beside the chosen word.
        Send(SDL_EventType.SDL_EVENT_TEXT_EDITING, "");
        Send(SDL_EventType.SDL_EVENT_TEXT_INPUT, "日本");
        Assert.Equal(("日本", "日本"), (field.Text, field.Label.Text));

        unsafe void Send(SDL_EventType type, string text)
        {
            // The event carries only a pointer, so this memory must live until the frame has
            // handled it and is freed last.
            var memory = Marshal.StringToCoTaskMemUTF8(text);
            var happened = type == SDL_EventType.SDL_EVENT_TEXT_INPUT
                ? new SDL_Event { text = new() { type = type, text = (byte*)memory } }
                : new SDL_Event { edit = new() { type = type, text = (byte*)memory, start = text.Length } };
            SDL3.SDL_PushEvent(&happened);
            window.RunFrame(1 / 60.0);
            Marshal.FreeCoTaskMem(memory);
        }
    }

    /// <summary>
    /// A covered window slows down to a pace of 2, or to 10 if something tells on each update that
    /// it plays. The mouse movement is the counter-check: it must not slow the window down.
    /// </summary>
    [Theory]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED, false, 2, 2)]
    [InlineData(SDL_EventType.SDL_EVENT_WINDOW_OCCLUDED, true, 10, 10)]
    [InlineData(SDL_EventType.SDL_EVENT_MOUSE_MOTION, false, 24, 60)]
    public unsafe void A_window_that_others_cover_hardly_works_unless_something_plays(SDL_EventType told, bool plays, int least, int most)
    {
        using var host = new Host();
        if (plays)
            host.On(FrameStep.Update, host.Part<Display>().TellPlaying);
        using var window = new GameWindow(host, new() { Offscreen = true, Size = (540, 1170), Painting = RenderBackend.Memory });
        var happened = new SDL_Event { type = (uint)told };
        SDL3.SDL_PushEvent(&happened);
        window.RunFrame(1 / 60.0);
        Assert.InRange(window.Pace, least, most);
    }

    /// <summary>
    /// The shape of the screen goes from 9 to 16 up to 9 to 19.5. At 1920 by 1080 the width is 1080
    /// * 9 / 16 = 607.5, given as 608; at 500 by 2000 the height is 500 * 19.5 / 9, about 1083, and
    /// the rest is split above and below.
    /// </summary>
    [Theory]
    [InlineData(540, 1170, 0, 0, 540, 1170)]
    [InlineData(1920, 1080, 656, 0, 608, 1080)]
    [InlineData(500, 2000, 0, 458, 500, 1083)]
    [InlineData(1000, 2000, 0, 0, 1000, 2000)]
    public void The_screen_is_as_large_as_fits(int width, int height, int left, int top, int across, int down)
    {
        var viewport = Viewport.Fit(width, height);

        Assert.Equal(new(left, top, across, down), viewport);
        // Window points count y from the top, screen points from the bottom, so the lower left
        // corner of the viewport becomes zero. Its right edge is at 1080 units in each case.
        Assert.Equal(Vector2.Zero, viewport.ToScreen(new(left, top + down)));
        Assert.Equal(1080, viewport.ToScreen(new(left + across, top)).X, 0.01f);
    }

    private static Color At(Texture texture, int x, int y)
    {
        // A texture may have more pixels than its size says, so the true width comes from their
        // number: 800 by 480 gives 384000 * 800 / 480 = 640000, whose root is 800. Rows start at
        // the top and take four bytes per pixel.
        var width = (int)Math.Round(Math.Sqrt(texture.ReadPixels().Length / 4 * texture.Width / texture.Height));
        var pixel = texture.ReadPixels().AsSpan((y * width + x) * 4, 4);
        return new(pixel[0] / 255f, pixel[1] / 255f, pixel[2] / 255f, pixel[3] / 255f);
    }
}
