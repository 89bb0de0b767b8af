/*
 * Plays small generated films through a VideoPlayer and checks which frame is shown, what the
 * sound does and which events are raised. Bytes encodes an animated WebP whose frames differ in
 * their red value, Film adds a sound track of equal length, and Red reads the shown frame back
 * from the target texture. Comparing Red with player.Frame thus checks the drawn picture as well
 * as the reported number. The constructor wires up one player with a texture, an audio output and
 * a counter of ends, and the tests move time on with host.Step.
 */
using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Motion;

public sealed class VideoTests : IDisposable
{
    private readonly Host host = new();
    private readonly VideoPlayer player;
    /// <summary>
    /// Has the same proportions as the 20 by 40 film, so the picture covers it entirely and its
    /// first pixel belongs to the film.
    /// </summary>
    private readonly RenderTexture screen = new(40, 80, 1);
    private int ends;

    public VideoTests()
    {
        var item = new SceneObject("Film");
        player = item.AddComponent<VideoPlayer>();
        player.PlayOnAwake = false;
        player.TargetTexture = screen;
        player.AudioOutput = new SceneObject("Sound").AddComponent<AudioSource>();
        player.ClipEnded += _ => ends++;
    }

    public void Dispose()
    {
        host.Dispose();
        screen.Dispose();
    }

    /// <summary>Each frame lasts a tenth of a second and has a red of its own.</summary>
    private static VideoClip Film(int frames) => new("Film", Bytes(frames), new("Film", 1, Mixer.SampleRate, new float[Mixer.SampleRate * frames / 10]));

    private static byte[] Bytes(int frames)
    {
        var bitmaps = Enumerable.Range(0, frames).Select(x =>
        {
            var bitmap = new SKBitmap(20, 40);
            // Steps of 40 fit into a byte up to frame 6 (240); frame 7 would wrap to 24 and read
            // back as frame 0. Lossless encoding below keeps the values exact enough to tell
            // frames apart.
            bitmap.Erase(new SKColor((byte)(x * 40), 0, 0));
            return bitmap;
        }).ToArray();
        using var data = SKWebpEncoder.EncodeAnimated(
            [.. bitmaps.Select(x => new SKWebpEncoderFrame(x, TimeSpan.FromMilliseconds(100)))],
            new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossless, 50));
        return data!.ToArray();
    }

    /// <summary>
    /// Byte 0 is the red of the first pixel; dividing by 40 undoes the factor used in Bytes.
    /// </summary>
    private int Red => screen.ReadPixels()[0] / 40;

    /// <summary>This film is half as wide as high; the number is the opacity at the texture's edge.</summary>
    [Theory]
    [InlineData(VideoAspect.FitOutside, 255)]
    [InlineData(VideoAspect.FitHorizontally, 255)]
    [InlineData(VideoAspect.Stretch, 255)]
    [InlineData(VideoAspect.FitVertically, 0)]
    [InlineData(VideoAspect.FitInside, 0)]
    public void A_film_fits_into_another_shape_as_it_is_told(VideoAspect aspect, int edge)
    {
        // Scaled to the full height of 40, the film is only 20 wide and leaves transparent strips
        // at the sides. Scaled to the full width it is 80 high, so the corner pixel is covered.
        // Index 3 is the alpha of that pixel.
        using var square = new RenderTexture(40, 40, 1);
        (player.TargetTexture, player.Aspect, player.Clip) = (square, aspect, Film(1));
        player.Play();
        host.Step(0.05);
        Assert.Equal(edge, square.ReadPixels()[3]);
    }

    [Fact]
    public void A_film_runs_with_its_sound_to_its_last_frame_and_tells_its_end()
    {
        player.Clip = Film(5);
        Assert.Equal((5, 0.5, 2), (player.Clip.FrameCount, player.Clip.Length, player.Clip.FrameAt(0.25)));
        player.Play();
        // The first half step puts later reads in the middle of a frame (0.05, 0.15, 0.25), where
        // rounding can't tip them into a neighbour.
        host.Step(0.05);
        Assert.Equal((0, 0, true), (player.Frame, Red, player.AudioOutput!.IsPlaying));
        host.Step(0.1);
        host.Step(0.1);
        Assert.Equal((2, 2), (player.Frame, Red));

        player.Pause();
        host.Step(0.1);
        Assert.Equal((2, false), (player.Frame, player.AudioOutput.IsPlaying));
        player.Play();
        // Runs from 0.25 to 0.75 s, past the end at 0.5: the last frame stays visible and the end
        // is told once. The next Play then starts from the beginning.
        for (var i = 0; i < 5; i++)
            host.Step(0.1);
        Assert.Equal((4, 4, false, 1), (player.Frame, Red, player.IsPlaying, ends));

        player.Play();
        host.Step(0.01);
        Assert.Equal((0, 0), (player.Frame, Red));
    }

    [Fact]
    public void A_loop_tells_every_end_until_it_may_end_and_another_clip_follows()
    {
        player.Clip = Film(3);
        player.IsLooping = true;
        player.Play();
        for (var i = 0; i < 7; i++)
            host.Step(0.1);
        // After 0.7 s of a 0.3 s film two passes are complete and the third is 0.1 s in, on frame
        // 1.
        Assert.Equal((2, 1, true), (ends, Red, player.IsPlaying));
        player.IsLooping = false;
        // The handler changes the clip and plays it from inside the event, so the player must not
        // stop itself after the handler returns. The counter from the constructor is still
        // attached and makes the third end visible.
        player.ClipEnded += x =>
        {
            x.Clip = Film(6);
            x.Play();
        };
        host.Step(0.1);
        host.Step(0.1);
        host.Step(0.1);
        Assert.Equal((3, 6, true), (ends, player.Clip.FrameCount, player.IsPlaying));
        player.Frame = 5;
        host.Step(0.01);
        Assert.Equal((5, 5), (player.Frame, Red));
    }

    [Fact]
    public void A_film_can_follow_another_clock()
    {
        var clock = 0.0;
        player.Clip = Film(4);
        // With a clock set, the length of the host's steps no longer counts: the film stays on
        // frame 0 until the clock itself moves.
        player.Clock = () => clock;
        player.Play();
        host.Step(0.1);
        Assert.Equal(0, player.Frame);
        clock = 0.35;
        host.Step(0.1);
        Assert.Equal((3, 3), (player.Frame, Red));
    }

    [Fact]
    public void What_is_no_film_is_refused_and_a_damaged_one_reported()
    {
        Assert.Contains("'Nothing'", Assert.Throws<FormatException>(() => new VideoClip("Nothing", [1, 2, 3])).Message);

        var log = new List<string>();
        host.LogSink = x => log.Add(x.Message);
        var bytes = Bytes(6);
        // Skips the tag (4 bytes), the chunk length (4) and the lossless header (5) of the last
        // frame, then overwrites the rest. Container and sizes stay readable, so the constructor
        // accepts the clip and the damage only shows during playback.
        bytes.AsSpan(bytes.AsSpan().LastIndexOf("VP8L"u8) + 13).Fill(0xFF);
        var told = "";
        player.Failed += (_, why) => told = why;
        player.Clip = new("Damaged", bytes);
        player.Play();
        for (var i = 0; i < 10; i++)
            host.Step(0.1);
        Assert.Equal((false, 1), (player.IsPlaying, log.Count));
        Assert.Contains("can't be decoded", told);
    }
}
