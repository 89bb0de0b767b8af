/*
 * Checks the audio manager against the mixer of a Host that has no clock of its own: time passes
 * only when a test steps it, mostly through Run. The constructor builds a container with the
 * manager and its frame entry points, and the tests then play units directly or through scopes and
 * read their volume, validity and position. Clips hold a constant level, so a volume or a seam can
 * be read straight from the numbers. Expected volumes follow from the seconds run so far, so
 * changing one Run shifts the checks after it.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Audio;

public sealed class AudioManagerTests : IDisposable
{
    private readonly Host host = new();
    private readonly IContainer container;
    private readonly AudioManager manager;
    /// <summary>
    /// Lasts 2 s, so tests that listen for longer have to loop it.
    /// </summary>
    private readonly AudioClip song = Clip("Song", 2);
    private readonly AudioClip tap = Clip("Tap", 0.5f);

    public AudioManagerTests()
    {
        var builder = new ContainerBuilder();
        builder.RegisterAudioManager(host.Part<Mixer>(), new SceneObject("Ear").AddComponent<AudioListener>());
        builder.RegisterInstance<IRoutineFactory>(new RoutineFactory(new SceneObject("Scope")));
        builder.RegisterType<FrameEntryPoints>();
        container = builder.Build();
        manager = container.Resolve<AudioManager>();
        // Resolved only for the effect of creating it; the instance itself isn't needed here.
        container.Resolve<FrameEntryPoints>();
    }

    public void Dispose()
    {
        // The container goes first, because what it built works on the host's mixer.
        container.Dispose();
        host.Dispose();
    }

    /// <summary>Full level all along, so that what comes out is the volume.</summary>
    private static AudioClip Clip(string name, float seconds) =>
        new(name, 1, Mixer.SampleRate, Enumerable.Repeat(0.5f, (int)(seconds * Mixer.SampleRate)).ToArray());

    private static AudioUnitSettings Forever => new() { LoopForever = true };

    /// <summary>
    /// Advances in steps of 0.05 s, so 0.95 s makes 19 steps. Rounding keeps a float product that
    /// lands just beside a whole number from adding or losing a step.
    /// </summary>
    private void Run(float seconds)
    {
        for (var i = 0; i < MathF.Round(seconds * 20); i++)
            host.Step(0.05);
    }

    [Fact]
    public void Intro_music_and_outro_follow_each_other_without_a_gap()
    {
        var heard = new List<float>();
        host.Part<Mixer>().Listener = x =>
        {
            // Samples come in pairs, one for each side. Taking every second one makes the counts
            // below equal the clips' own sample counts.
            for (var i = 0; i < x.Length; i += 2)
                heard.Add(x[i]);
        };
        AudioClip Level(string name, float level, int samples) => new(name, 1, Mixer.SampleRate, Enumerable.Repeat(level, samples).ToArray());
        // Two loops mean two repeats after the first pass: 3 × 20,000 = 60,000 samples. The outro
        // therefore starts at 10,001 + 60,000 = 70,001.
        var unit = manager.PlayAudioUnit(Level("Main", 0.5f, 20_000), AudioChannelType.BGM,
            new() { loopTimes = 2, prePlay = Level("Intro", 0.25f, 10_001), postPlay = Level("Outro", 0.125f, 10_000) })!;
        var start = heard.Count;
        Run(2.2f);

        // TakeWhile ends at the first differing sample, so a single silent sample at a seam would
        // make a count too small. The levels are powers of two, which floats hold exactly, so ==
        // is reliable.
        Assert.Equal(10_001, heard.Skip(start).TakeWhile(x => x == 0.25f).Count());
        Assert.Equal(60_000, heard.Skip(start + 10_001).TakeWhile(x => x == 0.5f).Count());
        Assert.Equal(10_000, heard.Skip(start + 70_001).TakeWhile(x => x == 0.125f).Count());
        Assert.False(unit.IsValid);
        Assert.Equal(3, manager.AudioSourcesPool.Count);
    }

    [Fact]
    public void Volume_follows_delay_fades_and_the_units_own_pause()
    {
        // Silent for 1 s, then rising to 0.5 within 0.5 s. At 1.25 s half of the fade is done,
        // which gives 0.25. One step changes the volume by 0.05, so the tolerance of 0.06 lets the
        // fade be one step off.
        var unit = manager.PlayAudioUnit(song, AudioChannelType.SFX,
            new() { LoopForever = true, delay = 1, fadeIn = 0.5f, fadePause = 1, overrideVolume = 0.5f })!;
        Run(0.95f);
        Assert.Equal(0, unit.SourceVolume);
        Run(0.3f);
        Assert.Equal(0.25f, unit.SourceVolume, 0.06f);
        Run(0.5f);
        Assert.Equal(0.5f, unit.SourceVolume);

        // The pause fades over fadePause, 1 s, so half a second later half of 0.5 is left.
        unit.SetPause(true);
        Run(0.5f);
        Assert.Equal(0.25f, unit.SourceVolume, 0.06f);
        Run(1);
        Assert.Equal(0, unit.SourceVolume);
        unit.SetPause(false);
        Run(3);
        Assert.Equal(0.5f, unit.SourceVolume);

        // Stopping ends IsActive at once, but the unit stays valid while it fades: 0.25 after 1 s
        // of the 2 s, and gone by 2.2 s.
        unit.Stop(2);
        Assert.False(unit.IsActive);
        Run(1);
        Assert.Equal(0.25f, unit.SourceVolume, 0.06f);
        Run(1.2f);
        Assert.False(unit.IsValid);
    }

    [Fact]
    public void Only_the_upper_screen_is_heard_and_the_lower_one_begins_anew_when_it_closes()
    {
        var below = new SceneObject("Home");
        var above = new SceneObject("Shop");
        var home = manager.CreateScope(0, below);
        var music = home.Play(song, AudioChannelType.BGM, Forever)!;
        var effect = home.Play(song, AudioChannelType.SFX, Forever)!;
        Run(1);
        Assert.Equal((1, 1), (music.SourceVolume, effect.SourceVolume));

        // The higher priority covers the home scope. Its looping effect is silent within 0.1 s,
        // while its music fades and is still heard at that point.
        var shop = manager.CreateScope(1, above);
        var shopMusic = shop.Play(song, AudioChannelType.BGM, Forever)!;
        Run(0.1f);
        Assert.Equal(0, effect.SourceVolume);
        Assert.InRange(music.SourceVolume, 0.5f, 0.95f);
        Run(0.6f);
        Assert.Equal((0, 1), (music.SourceVolume, shopMusic.SourceVolume));
        // Covering a scope doesn't silence a voice that starts in it.
        Assert.Equal(1, home.Play(song, AudioChannelType.Voice, Forever)!.SourceVolume);

        // Nobody releases the shop's scope here; destroying its owner is enough to remove it from
        // the list.
        above.DestroyNow();
        Run(0.15f);
        Assert.Equal([home], manager.Scopes);
        // The song had already played for 1 s before it was covered, so a position under 0.2 s
        // shows that it restarted instead of continuing.
        Assert.InRange(music.AudioTime, 0, 0.2f);
        Assert.Equal((1, 1), (music.SourceVolume, effect.SourceVolume));
        Assert.True(music.SourcePlaying);
        // The closed screen's music outlives its scope for a short fade.
        Assert.InRange(shopMusic.SourceVolume, 0.5f, 0.99f);
        Run(1.2f);
        Assert.False(shopMusic.IsValid);
    }

    [Fact]
    public void Music_that_begins_below_another_screen_waits_for_its_turn_and_a_press_or_a_word_rings_out()
    {
        // Played without a scope, so the home scope created next covers it.
        var title = manager.PlayAudioUnit(song, AudioChannelType.BGM, Forever)!;
        var home = manager.CreateScope(0, new SceneObject("Home"));
        var press = home.Play(tap, AudioChannelType.SFX, default)!;
        var word = home.Play(tap, AudioChannelType.Voice, default)!;
        Run(0.1f);
        var above = new SceneObject("Shop");
        manager.CreateScope(1, above);
        // Both start while covered: one in the home scope, one outside any scope.
        var late = home.Play(song, AudioChannelType.BGM, Forever)!;
        var later = manager.PlayAudioUnit(song, AudioChannelType.BGM, Forever)!;
        Run(0.3f);
        // 0.4 s have passed of the tap's 0.5 s. Unlike the looping effect in the test above, a
        // sound that plays once keeps its full level when its scope is covered.
        Assert.Equal((1, 1, 0, 0), (press.SourceVolume, word.SourceVolume, late.SourceVolume, later.SourceVolume));
        Run(1);
        Assert.Equal((0, 0, 0), (title.SourceVolume, late.SourceVolume, later.SourceVolume));

        above.DestroyNow();
        Run(0.2f);
        // Home is now on top, so its waiting music starts. The two units without a scope stay
        // silent, as home still covers them.
        Assert.Equal((1, 0, 0), (late.SourceVolume, title.SourceVolume, later.SourceVolume));
    }

    [Fact]
    public void A_film_in_a_screen_has_a_scope_of_its_own_and_leaves_the_screens_sound_alone()
    {
        var screen = new SceneObject("Screen");
        var film = new SceneObject("Film", screen.Transform);
        // The film is a child of the screen, yet it gets a scope of its own instead of sharing the
        // parent's. Once that is released, looking up the film's scope climbs to the screen's.
        var (outer, inner) = (manager.CreateScope(0, screen), manager.CreateScope(1, film));
        Assert.NotSame(outer, inner);
        manager.ReleaseScope(inner);
        Assert.Equal((true, outer), (outer.IsValid, manager.GetScope(film)));
    }

    [Fact]
    public void Music_that_was_silenced_during_its_intro_stays_silent()
    {
        var loudest = 0f;
        var unit = manager.PlayAudioUnit(song, AudioChannelType.BGM, new() { LoopForever = true, prePlay = tap })!;
        // The pause falls at 0.1 s, inside the intro of 0.5 s. Listening starts at 0.3 s, when the
        // pause has taken effect, and goes on to 1.3 s, well past the moment at which the main
        // part was due.
        Run(0.1f);
        unit.SetPause(true);
        Run(0.2f);
        host.Part<Mixer>().Listener = x =>
        {
            foreach (var sample in x)
                loudest = Math.Max(loudest, sample);
        };
        Run(1);
        Assert.Equal(0, loudest);
    }

    [Fact]
    public void A_paused_scope_is_silent_until_the_last_one_resumes_it()
    {
        var owner = new SceneObject("Story");
        var scope = manager.CreateScope(owner);
        Run(1);
        var unit = scope.Play(song, AudioChannelType.BGM, Forever)!;
        Run(1);
        // Two separate holds, one in the owner's name and one without a name. Each needs its own
        // Resume, so after the first one the scope is still silent.
        scope.Pause(owner);
        scope.Pause();
        Run(1);
        Assert.Equal(0, unit.SourceVolume);
        scope.Resume();
        Run(0.1f);
        Assert.Equal(0, unit.SourceVolume);
        scope.Resume(owner);
        Run(0.1f);
        Assert.Equal(1, unit.SourceVolume);
    }

    [Fact]
    public void The_end_is_told_once_while_the_unit_is_still_found()
    {
        var told = new List<bool>();
        AudioUnit? unit = null;
        // Records whether the channel still finds the unit at the moment of the call. The number
        // of entries shows how often the end was told.
        void End() => told.Add(manager.FindAudioUnit(AudioChannelType.Voice) == unit);

        // Ends at 0.5 s of delay + 0.5 s of sound = 1 s, so it is still found at 0.8 s and
        // finished at 1.8 s.
        unit = manager.PlayAudioUnit(tap, AudioChannelType.Voice, new() { onFinish = End, delay = 0.5f });
        Run(0.8f);
        Assert.NotNull(manager.FindAudioUnit(AudioChannelType.Voice));
        Run(1);
        Assert.Equal([true], told);

        unit = manager.PlayAudioUnit(tap, AudioChannelType.Voice, default)!;
        unit.OnFinish = End;
        // Stopped through the channel and then once more by itself; only one more entry may
        // follow.
        manager.StopChannel(AudioChannelType.Voice);
        unit.Stop();
        Run(1);
        Assert.Equal([true, true], told);
    }

    [Fact]
    public void A_sound_obeys_its_stop_and_pause_wherever_it_stands()
    {
        var late = manager.PlayAudioUnit(song, AudioChannelType.BGM, new() { LoopForever = true, delay = 0.5f, fadeOut = 1 })!;
        Run(0.2f);
        // Stopped at 0.2 s, during its delay. At 0.8 s the delay would be over, but the unit must
        // remain silent although its fade of 1 s keeps it valid.
        late.Stop();
        Run(0.6f);
        Assert.Equal((true, 0), (late.IsValid, late.SourceVolume));

        var covered = manager.CreateScope(0, new SceneObject("Below"));
        manager.CreateScope(1, new SceneObject("Above"));
        Run(0.1f);
        var voice = covered.Play(song, AudioChannelType.Voice, Forever)!;
        voice.SetPause(true);
        Run(0.1f);
        Assert.Equal(0, voice.SourceVolume);
        voice.SetPause(false);
        Run(0.1f);
        Assert.Equal(1, voice.SourceVolume);

        AudioUnit? answer = null;
        // The callback plays into the very channel that is being stopped. No time passes before
        // the check, so the callback runs inside StopChannel, and the new unit must not be stopped
        // along with the old ones.
        voice.OnFinish = () => answer = covered.Play(tap, AudioChannelType.Voice, default);
        covered.StopChannel(AudioChannelType.Voice);
        Assert.True(answer?.IsActive);
    }

    [Fact]
    public void Requests_replace_resume_or_cross_fade()
    {
        AudioUnit? Play(AudioClip clip, AudioUnitSettings settings) => manager.PlayAudioUnit(clip, AudioChannelType.BGM, settings);
        var first = Play(song, new() { LoopForever = true, fadeOut = 1 })!;
        // The same clip is already playing, so it simply continues and no new unit is returned.
        Assert.Null(Play(song, new() { resumeExisting = true }));
        var other = Clip("Other", 1);
        // The new music waits for the old one's fade as well as its own delay: 1 + 0.5 = 1.5 s.
        // The old unit stops being active at once.
        manager.CrossFadeClip(other, AudioChannelType.BGM, new() { LoopForever = true, delay = 0.5f });
        var second = manager.FindAudioUnit(AudioChannelType.BGM)!;
        Assert.Equal((other, 1.5f, false), (second.Clip, second.Settings.delay, first.IsActive));
        Run(1.7f);
        Assert.Equal((false, 1), (first.IsValid, second.SourceVolume));

        Play(song, new() { stopExistingAudio = true });
        Run(0.1f);
        Assert.False(second.IsValid);
    }

    [Fact]
    public void Reserved_units_fade_and_are_released_too()
    {
        var scope = manager.CreateScope(new SceneObject("Film"));
        // A reserved unit comes with a source but no clip; the caller fills and starts the source,
        // and the unit still governs its volume.
        var unit = scope.Reserve(AudioChannelType.BGM, default)!;
        unit.Source!.Clip = song;
        unit.Source.Loop = true;
        unit.Source.Play();
        Run(3);
        Assert.Equal((1, "[BGM] Reserved"), (unit.SourceVolume, unit.Source.SceneObject.Name));
        manager.CreateScope(new SceneObject("Other"));
        // Releases the scope just created, which lies on top. The film's reserved unit has to keep
        // playing through that.
        manager.ReleaseScope(manager.GetTopScope());
        Run(0.1f);
        Assert.True(unit.SourcePlaying);

        // Releasing its own scope fades the unit over about 1 s: half is left after 0.5 s, and it
        // is invalid by 1.2 s.
        manager.ReleaseScope(scope);
        Run(0.5f);
        Assert.Equal(0.5f, unit.SourceVolume, 0.06f);
        Run(0.7f);
        Assert.False(unit.IsValid);
    }

    [Fact]
    public void Scopes_stand_by_priority_and_are_found_by_what_lies_below_their_owner()
    {
        var screen = new SceneObject("Screen");
        var button = new SceneObject("Button", screen.Transform);
        var first = manager.CreateScope(3, screen);
        var tie = manager.CreateScope(new SceneObject("Popup"));
        var pinned = manager.CreateScope(-1, new SceneObject("Pinned"));
        // The list runs from the lowest to the highest. A scope created without a priority goes
        // above the existing ones.
        Assert.Equal([pinned, first, tie], manager.Scopes);
        Assert.Equal((true, false), (tie.Active, first.Active));
        Assert.Same(first, manager.GetScope(button));

        // A second call for the same owner returns the existing scope and raises it to 9, which
        // puts it on top. MoveToTop then places the other one at 9 + 1 = 10.
        Assert.Same(first, manager.CreateScope(9, screen));
        Assert.Same(first, manager.GetTopScope());
        tie.MoveToTop();
        Run(0.1f);
        Assert.Equal((10, true), (tie.Priority, tie.Active));

        manager.CreateScope();
        Run(0.1f);
        Assert.Equal(3, manager.ActiveScopesCount);
    }

    [Fact]
    public void Volumes_live_in_the_mixer()
    {
        // Zero has no finite value in decibels, so it is held at 0.0001, and 20 × log10(0.0001) =
        // -80. Reading it back therefore gives 0.0001 and not 0.
        manager.SetVolume(AudioChannelType.BGM, 0);
        Assert.True(host.Part<Mixer>().TryGetFloat("VolumeBGM", out var decibels));
        Assert.Equal(-80, decibels);
        Assert.Equal(1e-4f, manager.GetVolumeLinear(AudioChannelType.BGM), 1e-7f);
        manager.SetVolume(AudioChannelType.Master, 0.5f);
        Assert.Equal(0.5f, manager.GetVolumeLinear(AudioChannelType.Master), 1e-5f);

        var source = new SceneObject("Own").AddComponent<AudioSource>();
        // A source counts as the manager's only through the mixer group it plays into, and this
        // one has none yet.
        Assert.False(manager.TryGetManagerMixerGroupForAudioSource(source, out _, out _));
        source.Output = host.Part<Mixer>().FindGroup("Voice");
        Assert.True(manager.TryGetManagerMixerGroupForAudioSource(source, out var type, out _));
        Assert.Equal(AudioChannelType.Voice, type);
    }

    [Fact]
    public void The_titles_music_waits_for_the_opening_sound()
    {
        var folder = Directory.CreateTempSubdirectory();
        try
        {
            File.WriteAllBytes(Path.Combine(folder.FullName, "bg_Title.wav"), Wave(96000));
            File.WriteAllBytes(Path.Combine(folder.FullName, "se_Hero.wav"), Wave(24000));
            host.Part<AssetLibrary>().AddFolder(folder.FullName);
            var startup = new SceneObject("Startup").AddComponent<StartupAssetsLifetimeConfiguration>();
            (startup.StartingBGM, startup.HeroSound) = (new("bg_Title"), new("se_Hero"));
            // A second manager, given the startup configuration that names both clips. It is
            // disposed at the end of the try block, before the folder is deleted.
            using var own = new AudioManager(host.Part<Mixer>(), container, startup);

            own.PlayStartingBGM();
            WaitFor(() => own.FindAudioUnit(AudioChannelType.SFX) is not null);
            Assert.Equal("se_Hero", own.FindAudioUnit(AudioChannelType.SFX)?.Clip?.Name);
            // No game time passes while the files load, so these 0.45 s count from the moment the
            // opening sound is found.
            Run(0.45f);
            Assert.Null(own.FindAudioUnit(AudioChannelType.BGM));
            Run(0.15f);
            WaitFor(() => own.FindAudioUnit(AudioChannelType.BGM) is not null);
            Assert.Equal("bg_Title", own.FindAudioUnit(AudioChannelType.BGM)?.Clip?.Name);

            // Music that fades out as its screen closes continues from the same position when it starts again.
            Run(0.5f);
            // The fading unit is no longer found on the channel, so the wait below ends only with
            // the new one. A fresh start would be near 0; about 0.5 s shows that the position was
            // taken over.
            own.FindAudioUnit(AudioChannelType.BGM)!.Stop(fadeOut: 1);
            own.PlayStartingBGM(playHeroSound: false);
            WaitFor(() => own.FindAudioUnit(AudioChannelType.BGM) is not null);
            Assert.InRange(own.FindAudioUnit(AudioChannelType.BGM)!.Source!.Time, 0.4, 0.8);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    /// <summary>Files are read on another thread, for which no game time passes.</summary>
    private void WaitFor(Func<bool> condition) => host.Until(condition, 0);

    /// <summary>
    /// Builds a silent mono WAV file with 16 bits per sample. Each sample takes 2 bytes, hence the
    /// doubled byte rate and data length. The order and width of the writes are the file format, so
    /// the casts to short matter.
    /// </summary>
    private static byte[] Wave(int samples)
    {
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF    WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Mixer.SampleRate);
        writer.Write(Mixer.SampleRate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(samples * 2);
        writer.Write(new byte[samples * 2]);
        return file.ToArray();
    }

    [Fact]
    public void A_sound_source_of_a_template_joins_its_channel()
    {
        var item = new SceneObject("Bell");
        // Inactive while it is put together, so that the router has its channel and its injected
        // services before it first becomes active.
        item.SetActive(false);
        var source = item.AddComponent<AudioSource>();
        var router = item.AddComponent<AudioSourceRuntimeMixer>();
        router.ChannelType = AudioChannelType.Ambient;
        new Injector(container).InjectTree(item);
        item.SetActive(true);
        Assert.Equal("Ambient", source.Output?.Name);
        // The prefix or suffix of a name hints at the channel, and a name with neither gives null.
        Assert.Equal([AudioChannelType.BGM, AudioChannelType.SFX, null],
            new[] { "Boss_bg", "se_Click", "Bell" }.Select(AudioSourceRuntimeMixer.GetChannelTypeHintFromName));
    }
}
