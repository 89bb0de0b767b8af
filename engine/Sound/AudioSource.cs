namespace Nightlore.Engine;

/// <summary>
/// Plays one clip, and any number of short ones on top. Without a mixer group, only its own volume applies.
/// Its position can be read and set while it is playing, paused or stopped.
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
    private double stoppedPosition;

    public bool IsPlaying => voice is not null && !IsPaused && !Mixer.Look(voice).HasEnded;

    public bool IsPaused { get; private set; }

    /// <summary>Whether the clip plays whenever the object is activated.</summary>
    public bool PlayOnAwake { get => playOnAwake; set => playOnAwake = value; }

    /// <summary>Setting another clip stops the present one.</summary>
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

    /// <summary>2 is an octave higher and twice as fast. Applies to sounds that start from now on.</summary>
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

    /// <summary>The sample that is heard now. In a loop it starts over; otherwise it stays at the clip's end.</summary>
    public int TimeSamples
    {
        get => (int)(voice is null ? stoppedPosition : Mixer.Look(voice).Position);
        set
        {
            stoppedPosition = Math.Clamp(value, 0, clip?.SampleCount ?? 0);
            if (voice is null)
                return;
            if (Mixer.Look(voice).HasEnded)
                voice = null;
            else
                Mixer.Seek(voice, stoppedPosition);
        }
    }

    /// <summary>Seconds into the clip.</summary>
    public double Time
    {
        get => clip is null ? 0 : (double)TimeSamples / clip.SampleRate;
        set => TimeSamples = clip is null ? 0 : (int)Math.Round(value * clip.SampleRate);
    }

    /// <summary>The mixer's time at which the clip began or will begin, exact to the sample, so that the next clip can be scheduled from it.</summary>
    public double StartTime => voice is null ? Mixer.Time : (double)voice.StartsAt / Mixer.SampleRate;

    private Mixer Mixer => mixer ??= Host.Part<Mixer>();

    private float Loudness => mute ? 0 : volume;

    /// <summary>Plays from the position at which the source is paused or stopped. A source that is playing or has ended starts over.</summary>
    public void Play() => Play(null);

    /// <summary>Starts exactly at this <see cref="Mixer.Time"/>, or at once if that has passed.</summary>
    public void PlayScheduled(double startTime) => Play(startTime);

    private void Play(double? startTime)
    {
        var from = IsPaused ? TimeSamples : voice is null ? stoppedPosition : 0;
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

    /// <summary>Stops the clip and returns to its start.</summary>
    public void Stop()
    {
        Silence();
        stoppedPosition = 0;
    }

    /// <summary>Reads the last samples that were heard of one channel, at the source's volume; silence if it isn't playing.</summary>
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
