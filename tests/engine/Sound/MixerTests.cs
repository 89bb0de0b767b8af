/*
 * Tests the sound mixer sample by sample, along with reading sound files and the smoothed clock.
 * The constructor hooks a listener into the host's Mixer that collects the left channel in heard,
 * so each host.Step adds one value per mixed frame, 480 for a hundredth of a second. Source makes
 * playing objects and Ramp makes clips whose values reveal their position, which lets the tests
 * tell exactly which sample came out when. Wave files and SoundClock are checked directly, without
 * stepping the host.
 */
using System.Buffers.Binary;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Sound;

public sealed class MixerTests : IDisposable
{
    private readonly Host host = new();
    private readonly Mixer mixer;
    private readonly List<float> heard = [];

    public MixerTests()
    {
        mixer = host.Part<Mixer>();
        mixer.Listener = stereo =>
        {
            // The buffer holds left and right in turn; steps of two pick the left.
            for (var i = 0; i < stereo.Length; i += 2)
                heard.Add(stereo[i]);
        };
    }

    public void Dispose() => host.Dispose();

    private AudioSource Source(AudioClip? clip = null)
    {
        var source = new SceneObject("Source").AddComponent<AudioSource>();
        source.Clip = clip;
        return source;
    }

    /// <summary>The value of each sample shows which one it is.</summary>
    private static AudioClip Ramp(string name, int count, float from = 0, int rate = Mixer.SampleRate)
    {
        var samples = new float[count];
        for (var i = 0; i < count; i++)
            samples[i] = from + i / 32768f;
        return new(name, 1, rate, samples);
    }

    [Fact]
    public void A_loop_follows_its_intro_without_a_gap_and_joins_itself()
    {
        var intro = Source(Ramp("Intro", 1234));
        var loop = Source(Ramp("Loop", 777, from: 0.25f));
        loop.Loop = true;
        // Moves the mixer off time zero by 624 frames, so the sounds begin at an uneven position.
        host.Step(0.013);

        intro.Play();
        loop.PlayScheduled(intro.StartTime + intro.Clip!.Length);
        var start = heard.Count;
        host.Run(0.1);

        var expected = new float[1234 + 777 * 2 + 100];
        intro.Clip.GetData(expected.AsSpan(0, 1234));
        // Fills in the loop twice in full and then its first 100 samples; Math.Min shortens that
        // last piece.
        for (var at = 1234; at < expected.Length; at += 777)
            loop.Clip!.GetData(expected.AsSpan(at, Math.Min(777, expected.Length - at)));
        // Exact equality leaves no room for a gap, an overlap or a fade, neither between intro and
        // loop nor where the loop joins itself.
        Assert.Equal(expected, heard.Skip(start).Take(expected.Length));
        Assert.False(intro.IsPlaying);
        Assert.True(loop.IsPlaying);
    }

    [Fact]
    public void The_position_is_read_and_written_in_every_state()
    {
        var source = Source(Ramp("Song", 4800));
        source.TimeSamples = 1000;
        Assert.Equal(1000, source.TimeSamples);

        source.Play();
        host.Step(0.01);
        Assert.Equal(1480, source.TimeSamples);
        source.Pause();
        host.Step(0.01);
        Assert.Equal((1480, false), (source.TimeSamples, source.IsPlaying));
        // A position written during a pause is where UnPause continues: 4000 + 480 = 4480. The
        // step after that would pass 4800, so the source stops there and reports its full length.
        source.TimeSamples = 4000;
        source.UnPause();
        host.Step(0.01);
        Assert.Equal((4480, true), (source.TimeSamples, source.IsPlaying));
        host.Step(0.01);
        Assert.Equal((4800, false), (source.TimeSamples, source.IsPlaying));

        // Play after a natural end begins at 0 again, and pausing before the next step means that
        // nothing of it is used up.
        source.Play();
        source.Pause();
        host.Step(0.01);
        Assert.Equal(0, source.TimeSamples);
        source.UnPause();
        source.Loop = true;
        // 0.1 s is exactly the 4800 samples of the clip, so the loop is back at 0 and still
        // playing.
        host.Step(0.1);
        Assert.Equal((0, true), (source.TimeSamples, source.IsPlaying));
        host.Step(0.01);
        source.Loop = false;
        host.Step(0.05);
        // 480 from the looping step plus 2400 from this one; clearing Loop in the middle of a pass
        // doesn't disturb the position.
        Assert.Equal(2880, source.TimeSamples);

        source.SceneObject.SetActive(false);
        Assert.Equal((0, false), (source.TimeSamples, source.IsPlaying));
    }

    [Fact]
    public void Volumes_multiply_down_to_silence_and_a_source_without_group_passes_them_by()
    {
        // Two channels share the 96000 values, so the clip lasts one second.
        var level = new AudioClip("Level", 2, Mixer.SampleRate, Enumerable.Repeat(0.5f, 96000).ToArray());
        var music = Source(level);
        music.Output = mixer.FindGroup("BGM");
        music.Volume = 0.5f;
        music.Play();
        host.Step(0.01);
        Assert.Equal(0.25f, heard[^1], 3);

        // -6.0206 dB is a factor of one half, which takes 0.25 down to 0.125.
        Assert.True(mixer.SetFloat("VolumeBGM", -6.0206f));
        host.Step(0.01);
        Assert.Equal(0.125f, heard[^1], 3);
        // As a plain factor -80 dB would leave 0.0001 of the level; the exact zero expected below
        // requires it to count as silence.
        mixer.SetFloat("VolumeMaster", -80);
        host.Step(0.01);
        host.Step(0.01);
        Assert.Equal(0, heard[^1]);

        // Without a group the source avoids the master volume too, which is still at -80 here, and
        // only its own 0.5 applies.
        music.Output = null;
        host.Step(0.01);
        host.Step(0.01);
        Assert.Equal(0.25f, heard[^1], 3);
        var last = new float[4];
        music.GetOutputData(last, channel: 1);
        Assert.Equal([0.25f, 0.25f, 0.25f, 0.25f], last);
        Assert.False(mixer.SetFloat("VolumeNobody", 0));
        Assert.False(mixer.TryGetFloat("VolumeNobody", out _));
    }

    [Fact]
    public void Nothing_clicks_when_a_sound_stops_and_nothing_is_left_of_it()
    {
        var source = Source(new("Level", 1, Mixer.SampleRate, Enumerable.Repeat(0.5f, 48000).ToArray()));
        source.Play();
        host.Step(0.01);
        source.Stop();
        // A new sound on the source that has just been stopped must not cut short the fading of
        // the old one. It is silent itself, so whatever is heard comes from the fade.
        source.PlayOneShot(new("Level", 1, Mixer.SampleRate, new float[4]));
        host.Step(0.01);
        host.Step(0.01);

        // The first 480 pairs are skipped because they hold the onset. Going from 0.5 to 0 in
        // steps of at most 0.01 takes no fewer than 50 samples.
        var largestStep = heard.Zip(heard.Skip(1)).Skip(480).Max(x => Math.Abs(x.First - x.Second));
        Assert.InRange(largestStep, 0, 0.01f);
        Assert.Equal(0, heard[^1]);
        Assert.Equal(0, mixer.VoiceCount);
    }

    [Fact]
    public void What_is_stopped_or_paused_before_it_begins_is_never_heard()
    {
        var level = new AudioClip("Level", 1, Mixer.SampleRate, Enumerable.Repeat(0.5f, 48000).ToArray());
        var (later, paused, stopped) = (Source(level), Source(level), Source(level));
        later.PlayScheduled(1);
        host.Step(0.01);
        // No step lies between Play and Pause or Stop, so not even the start of a fade may slip
        // out. The scheduled source has seen a step, but its time hasn't come.
        paused.Play();
        paused.Pause();
        stopped.Play();
        stopped.Stop();
        later.Stop();
        host.Step(0.01);
        Assert.Equal(0, heard.Max());
    }

    [Fact]
    public void One_sound_for_four_at_once_is_as_loud_as_one_and_outlives_the_first()
    {
        var blow = Ramp("Blow", 4800, from: 0.2f);
        var sources = Enumerable.Range(0, 4).Select(_ => Source(blow)).ToArray();
        sources[1].Volume = 0.5f;
        foreach (var source in sources)
            source.Play();
        host.Step(0.02);
        // Started together, the four share one loudness, that of the loudest: neither the sum of
        // 3.5 nor the half volume of the second source. After 960 frames the last index is 959.
        Assert.Equal(0.2f + 959 / 32768f, heard[^1], 4);

        sources[0].Stop();
        host.Step(0.02);
        host.Step(0.02);
        // Stopping the first source doesn't end the shared sound, as others still hold it: 2880
        // frames in, the value is that of index 2879 at full level.
        Assert.Equal(0.2f + 2879 / 32768f, heard[^1], 4);
        sources[1].Play();
        host.Step(0.01);
        // Played again later, the blow no longer coincides with the first one and is added to it,
        // at the half volume of its source: index 3359 in full plus index 479 halved.
        Assert.Equal(0.2f + 3359 / 32768f + (0.2f + 479 / 32768f) / 2, heard[^1], 4);
    }

    [Fact]
    public void Whatever_comes_together_stays_below_the_ceiling_and_is_turned_down_without_a_crackle()
    {
        AudioClip Tone(string name, int frequency, float level) =>
            new(name, 1, Mixer.SampleRate, Enumerable.Range(0, 48000).Select(x => level * MathF.Sin(x * frequency * MathF.Tau / Mixer.SampleRate)).ToArray());
        Source(Tone("Music", 110, 0.5f)).Play();
        host.Run(0.3);
        var plain = heard.ToArray();
        Source(Tone("Blast", 220, 0.9f)).Play();
        host.Run(0.6);

        // Alone, the music stays below the ceiling and passes unchanged.
        Assert.Equal(0.5f, plain.Max(), 3);
        // The plain sum would rise above 1.2. The lower bound makes sure that it isn't turned down
        // further than needed.
        Assert.InRange(heard.Max(), 0.8f, 0.892f);
        Assert.InRange(heard.Min(), -0.892f, -0.8f);
        // At its steepest the unreduced sum changes by about 0.007 + 0.026 = 0.033 a sample, so
        // 0.04 leaves hardly any room for a jump in the gain.
        Assert.InRange(heard.Zip(heard.Skip(1)).Max(x => Math.Abs(x.First - x.Second)), 0, 0.04f);
    }

    [Fact]
    public void Another_sample_rate_keeps_pitch_and_length()
    {
        const int Rate = 32000;
        var tone = Enumerable.Range(0, Rate / 10).Select(x => 0.5f * MathF.Sin(x * 440 * MathF.Tau / Rate)).ToArray();
        var source = Source(new("Tone", 1, Rate, tone));
        source.Play();
        host.Step(0.05);
        // The position counts in the clip's own rate, 1600 samples after 0.05 s, not the 2400
        // frames mixed.
        Assert.InRange(source.TimeSamples, Rate / 20 - 1, Rate / 20 + 1);
        host.Step(0.06);

        // The clip gives 4800 frames; both edges are left out, where the neighbouring samples
        // needed for converting the rate are missing.
        for (var i = 10; i < 4700; i++)
            Assert.Equal(0.5f * MathF.Sin(i * 440 * MathF.Tau / Mixer.SampleRate), heard[i], 0.002f);
        Assert.False(source.IsPlaying);
    }

    [Theory]
    [InlineData(1, 16)]
    [InlineData(2, 8)]
    [InlineData(1, 24)]
    [InlineData(2, 32)]
    public void Wave_files_are_read(int channels, int bits)
    {
        var width = bits / 8;
        // The total length holds spaces, and the byte rate and block size stay zero, so the reader
        // has to get by without them.
        var file = new byte[44 + 6 * width];
        "RIFF    WAVEfmt "u8.CopyTo(file);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(16), 16);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(20), 1);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(22), (short)channels);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(24), 22050);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(34), (short)bits);
        "data"u8.CopyTo(file.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(40), 6 * width);
        for (var i = 0; i < 6; i++)
            file[44 + i * width + width - 1] = (byte)(bits == 8 ? 0xC0 : 0x40);

        var clip = AudioClip.Load("Sample", new MemoryStream(file));
        Assert.Equal((channels, 22050, 6 / channels), (clip.Channels, clip.SampleRate, clip.SampleCount));
        var samples = new float[8];
        clip.GetData(samples);
        // Six values were stored and eight requested; the last two stay 0.
        Assert.Equal([0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 0, 0], samples);
    }

    [Theory]
    [InlineData("RIFF....WAVEdata....")]
    [InlineData("OggS but not really")]
    [InlineData("<xml/>")]
    [InlineData("")]
    public void A_broken_sound_is_named(string content)
    {
        var failure = Assert.Throws<InvalidDataException>(() => AudioClip.Load("Sounds/Tap", new MemoryStream(System.Text.Encoding.ASCII.GetBytes(content))));
        Assert.Contains("'Sounds/Tap'", failure.Message);
    }

    [Fact]
    public void The_clock_runs_evenly_though_the_device_asks_in_bursts()
    {
        var clock = new SoundClock(48000);
        // The fixed seed repeats the same delays on each run.
        var jitter = new Random(7);
        long mixed = 0;
        var nextBlock = 0.0;
        var reads = new List<double>();
        for (var frame = 0; frame < 600; frame++)
        {
            var now = 100 + frame / 60.0;
            while (nextBlock <= now - 100)
            {
                // Reports the count before this block is added, at a time up to 8 ms late.
                clock.Observe(mixed, 100 + nextBlock + jitter.NextDouble() * 0.008);
                mixed += 1024;
                nextBlock += 1024 / 48000.0;
            }
            reads.Add(clock.Read(mixed, now));
        }

        // At 60 frames a second an even clock advances by 800. The bare block count would move by
        // 0 or 1024 instead. The first second is left out so that the clock can settle.
        var steps = reads.Skip(60).Zip(reads.Skip(61), (a, b) => b - a).ToArray();
        Assert.All(steps, x => Assert.InRange(x, 800 - 120, 800 + 120));
        // The clock may never run ahead of what has been mixed.
        Assert.All(reads, x => Assert.True(x <= mixed));
    }
}
