namespace Nightlore.Engine;

public delegate void MixedSamples(ReadOnlySpan<float> stereo);

/// <summary>
/// Mixes all sounds. With a device, the device asks for samples; without one, each frame mixes as many as it lasts,
/// so that clocks run and sounds end as they do with a device.
/// </summary>
public sealed class Mixer : IDisposable
{
    public const int SampleRate = 48000;

    private readonly Lock gate = new();
    private readonly Host host;
    private readonly SoundClock clock = new(SampleRate);
    private readonly List<Voice> voices = [];
    private readonly MixerGroup[] groups;
    private readonly Dictionary<string, MixerGroup> parameters;
    private readonly Limiter limiter = new();
    private float[] block = new float[4096];
    private long requested;
    private long mixed;
    private SoundDevice? device;
    private string toldProblem = "";

    public Mixer(Host host)
    {
        this.host = host;
        var master = new MixerGroup("Master", null);
        groups = [master, new("BGM", master), new("SFX", master), new("Voice", master), new("Ambient", master)];
        parameters = groups.ToDictionary(x => "Volume" + x.Name);
        requested = SamplesSinceStart;
        host.On(FrameStep.Input, MixFrame);
        host.SuspendedChanged += PauseDevice;
    }

    /// <summary>Receives all mixed samples, on the thread that mixes.</summary>
    public MixedSamples? Listener { get; set; }

    public bool HasDevice => device is not null;

    public IReadOnlyList<MixerGroup> Groups => groups;

    /// <summary>Seconds of sound heard so far. It advances evenly, never goes back, and stops while the game is suspended.</summary>
    public double Time => HeardSample / SampleRate;

    /// <summary>The number of voices that haven't ended, including paused ones.</summary>
    public int VoiceCount
    {
        get
        {
            lock (gate)
                return voices.Count;
        }
    }

    /// <summary>Whether a clip is playing or paused.</summary>
    internal bool Plays(AudioClip clip)
    {
        lock (gate)
            return voices.Exists(x => ReferenceEquals(x.Clip, clip));
    }

    internal double HeardSample
    {
        get
        {
            lock (gate)
                return Heard();
        }
    }

    /// <summary>The first group of that name, or none.</summary>
    public MixerGroup? FindGroup(string name) => Array.Find(groups, x => x.Name == name);

    /// <summary>Sets the volume of a group, such as "VolumeBGM", in decibels. Returns false if there is none of that name.</summary>
    public bool SetFloat(string parameter, float decibels)
    {
        if (!parameters.TryGetValue(parameter, out var group))
            return false;
        group.Decibels = decibels;
        return true;
    }

    public bool TryGetFloat(string parameter, out float decibels)
    {
        var found = parameters.TryGetValue(parameter, out var group);
        decibels = found ? group!.Decibels : 0;
        return found;
    }

    /// <summary>Opens the sound device. If that fails, the game continues silently until another one is found, and the reason is logged.</summary>
    public bool OpenDevice()
    {
        if (device is not null)
            return true;
        if (SoundDevice.Open(this, out var problem) is not { } opened)
        {
            if (problem != toldProblem)
                Log.Warning($"There is no sound: {toldProblem = problem}");
            return false;
        }
        lock (gate)
            device = opened;
        opened.SetPaused(host.IsSuspended);
        return true;
    }

    /// <param name="startTime">Null, or a time that has passed, starts with the next sample.</param>
    internal Voice Play(AudioClip clip, MixerGroup? output, double position, double? startTime, float volume, bool loop, float pitch = 1)
    {
        lock (gate)
        {
            var start = startTime is { } time ? Math.Max(mixed, (long)Math.Round(time * SampleRate)) : mixed;
            var voice = new Voice(clip, output, SampleRate, start, position, pitch) { Volume = volume, Loop = loop };
            voices.Add(voice);
            return voice;
        }
    }

    internal void Stop(Voice voice)
    {
        lock (gate)
            voice.Stop(mixed);
    }

    internal void SetPaused(Voice voice, bool paused)
    {
        lock (gate)
        {
            if (paused)
                voice.Pause(mixed);
            else
                voice.Resume(mixed);
        }
    }

    internal void Seek(Voice voice, double position)
    {
        lock (gate)
        {
            voice.Seek(position, mixed);
            if (!voices.Contains(voice))
                voices.Add(voice);
        }
    }

    internal (double Position, bool HasEnded) Look(Voice voice)
    {
        lock (gate)
        {
            var heard = Heard();
            return (voice.PositionAt(heard), voice.HasEnded(heard));
        }
    }

    /// <summary>Mixes the next samples into a stereo block.</summary>
    internal void Mix(Span<float> stereo)
    {
        stereo.Clear();
        lock (gate)
        {
            if (device is not null)
                clock.Observe(mixed, SoundClock.Now);
            FindDuplicates();
            var kept = 0;
            for (var i = 0; i < voices.Count; i++)
            {
                if (voices[i].Mix(stereo, mixed))
                    voices[kept++] = voices[i];
            }
            voices.RemoveRange(kept, voices.Count - kept);
            mixed += stereo.Length / 2;
        }
        limiter.Limit(stereo);
        Listener?.Invoke(stereo);
    }

    /// <summary>When the same sound is started several times at once, only one of them is heard, so that it isn't louder.</summary>
    private void FindDuplicates()
    {
        for (var i = 0; i < voices.Count; i++)
        {
            var isDuplicate = false;
            for (var other = 0; other < voices.Count && !isDuplicate; other++)
                isDuplicate = other != i && voices[i].IsDuplicateOf(voices[other], isLater: other < i);
            voices[i].IsDuplicate = isDuplicate;
        }
    }

    private double Heard() => device is null ? clock.HearAll(mixed) : clock.Read(mixed, SoundClock.Now);

    private long SamplesSinceStart => (long)Math.Round(host.Time.UnscaledSeconds * SampleRate);

    private void MixFrame()
    {
        if (device is not null || host.IsSuspended)
            return;

        var due = SamplesSinceStart;
        var samples = (int)(due - requested);
        requested = due;
        if (block.Length < samples * 2)
            block = new float[samples * 2];
        Mix(block.AsSpan(0, samples * 2));
    }

    private void PauseDevice(bool suspended)
    {
        lock (gate)
            clock.Reset();
        device?.SetPaused(suspended);
    }

    public void Dispose()
    {
        device?.Dispose();
        device = null;
    }
}
