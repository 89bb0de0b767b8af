namespace Nightlore.Engine;

/// <summary>
/// Plays one clip, and any number of short ones on top. Without a mixer group it goes past all volumes but its own.
/// Its position can be read and written whether it plays, pauses or rests.
/// </summary>
public sealed class AudioSource : Component
{
    [Authored] private AudioClip? clip;
    [Authored] private float volume = 1;
    [Authored] private bool loop;
    [Authored] private bool mute;
    [Authored] private bool playOnAwake = true;
    private MixerGroup? output;
    private Mixer? mixer;
    private Voice? voice;
    private double rest;

    public bool IsPlaying => voice is not null && !IsPaused && !Mixer.Look(voice).HasEnded;

    public bool IsPaused { get; private set; }

    /// <summary>Plays whenever the object is switched on.</summary>
    public bool PlayOnAwake { get => playOnAwake; set => playOnAwake = value; }

    /// <summary>Another clip stops what plays.</summary>
    public AudioClip? Clip
    {
        get => clip;
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    public float Volume
    {
        get => volume;
        set
        {
            volume = Math.Max(value, 0);
            if (voice is not null)
                voice.Volume = Loudness;
        }
    }

    /// <summary>2 is an octave higher, and twice as fast. Counts for what begins from now on.</summary>
    public float Pitch { get; set; } = 1;

    public bool Mute
    {
        get => mute;
        set
        {
            mute = value;
            if (voice is not null)
                voice.Volume = Loudness;
        }
    }

    public bool Loop
    {
        get => loop;
        set
        {
            loop = value;
            if (voice is not null)
                voice.Loop = value;
        }
    }

    public MixerGroup? Output
    {
        get => output;
        set
        {
            output = value;
            if (voice is not null)
                voice.Output = value;
        }
    }

    /// <summary>The sample that is heard. It wraps in a loop and otherwise rests at the clip's end.</summary>
    public int TimeSamples
    {
        get => (int)(voice is null ? rest : Mixer.Look(voice).Position);
        set
        {
            rest = Math.Clamp(value, 0, clip?.SampleCount ?? 0);
            if (voice is null)
                return;
            if (Mixer.Look(voice).HasEnded)
                voice = null;
            else
                Mixer.Seek(voice, rest);
        }
    }

    /// <summary>Seconds into the clip.</summary>
    public double Time
    {
        get => clip is null ? 0 : (double)TimeSamples / clip.SampleRate;
        set => TimeSamples = clip is null ? 0 : (int)Math.Round(value * clip.SampleRate);
    }

    /// <summary>The mixer's time at which the clip began or will begin, to the sample; what follows it is scheduled from here.</summary>
    public double StartTime => voice is null ? Mixer.Time : (double)voice.StartsAt / Mixer.SampleRate;

    private Mixer Mixer => mixer ??= Host.Part<Mixer>();

    private float Loudness => mute ? 0 : volume;

    /// <summary>From the position where the source rests, or from the start when it rests at the end.</summary>
    public void Play() => Play(null);

    /// <summary>Starts exactly at this <see cref="Mixer.Time"/>, or at once when it is over.</summary>
    public void PlayScheduled(double startTime) => Play(startTime);

    private void Play(double? startTime)
    {
        var from = IsPaused ? TimeSamples : voice is null ? rest : 0;
        Silence();
        if (clip is null || !SceneObject.ActiveInHierarchy)
            return;
        if (from >= clip.SampleCount)
            from = 0;
        voice = Mixer.Play(clip, output, from, startTime, Loudness, loop, Pitch);
    }

    /// <summary>Plays a clip on top of everything, to its end.</summary>
    public void PlayOneShot(AudioClip clip, float volumeScale = 1)
    {
        if (SceneObject.ActiveInHierarchy)
            Mixer.Play(clip, output, 0, null, Loudness * volumeScale, loop: false, Pitch);
    }

    public void Pause()
    {
        if (voice is null || IsPaused || Mixer.Look(voice).HasEnded)
            return;
        IsPaused = true;
        Mixer.SetPaused(voice, true);
    }

    public void UnPause()
    {
        if (voice is null || !IsPaused)
            return;
        IsPaused = false;
        Mixer.SetPaused(voice, false);
    }

    /// <summary>Back to the clip's start.</summary>
    public void Stop()
    {
        Silence();
        rest = 0;
    }

    /// <summary>The samples of one channel that were heard last, as loud as the source is; silence when it doesn't play.</summary>
    public void GetOutputData(Span<float> into, int channel = 0)
    {
        into.Clear();
        if (voice is null || IsPaused)
            return;
        var (position, hasEnded) = Mixer.Look(voice);
        if (hasEnded || Mixer.Time <= StartTime)
            return;

        var heard = voice.Clip;
        channel = Math.Clamp(channel, 0, heard.Channels - 1);
        for (var i = 0; i < into.Length; i++)
        {
            var at = (int)position - into.Length + i;
            if (at < 0 && loop)
                at += heard.SampleCount;
            into[i] = heard.At(at, channel) * AudioClip.ToFloat * Loudness;
        }
    }

    protected override void OnEnabled()
    {
        if (playOnAwake && clip is not null)
            Play();
    }

    protected override void OnDisabled() => Stop();

    private void Silence()
    {
        if (voice is not null)
            Mixer.Stop(voice);
        voice = null;
        IsPaused = false;
    }
}
