using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays the music, effects, voices or ambience of one scope, or of the manager. All of its sounds go to one mixer group.</summary>
public class AudioChannel(
    AudioChannelType type, MixerGroup? audioMixerGroup, IAudioUnitFactory audioUnitFactory,
    IAudioScope? attachedScope, IAudioScopeActivation audioScopeActivation)
{
    private readonly List<AudioUnit> activeUnits = [];
    private readonly List<IAudioChannelUpdateHandler> handlers = [];

    public AudioChannelType Type { get; } = type;

    /// <summary>Music and ambience, which go on for ever.</summary>
    public bool IsBackground => Type is AudioChannelType.BGM or AudioChannelType.Ambient;
    public MixerGroup? AudioMixerGroup { get; } = audioMixerGroup;
    public IAudioUnitFactory AudioUnitFactory { get; } = audioUnitFactory;
    public IAudioScope? AttachedScope { get; } = attachedScope;

    /// <summary>Seconds in which music and ambience fade out when another screen covers theirs.</summary>
    public float ScopeBackgroundFade { get; set; } = 0.5f;

    public bool IsPaused => audioScopeActivation.Paused;
    public bool HasActiveAudioUnit => activeUnits.Count > 0;

    /// <summary>Returns null when the clip already plays and the settings ask to resume it.</summary>
    public AudioUnit? PlayAudioUnit(AudioClip clip, AudioUnitSettings settings)
    {
        if (settings.resumeExisting && Plays(clip))
            return null;
        var unit = CreateAudioUnit();
        SetupAndPlayAudioUnit(unit, clip, settings);
        return unit;
    }

    public AudioUnit ReserveAudioUnit(AudioUnitSettings settings)
    {
        var unit = CreateAudioUnit();
        SetupAndReserveAudioUnit(unit, settings);
        return unit;
    }

    public void CrossFadeClip(AudioClip clip, AudioUnitSettings settings) => CrossFadeAudioUnit(clip, settings);

    /// <summary>Fades out what plays, each unit with its own fade, then begins the new clip.</summary>
    public AudioUnit? CrossFadeAudioUnit(AudioClip clip, AudioUnitSettings settings)
    {
        if (!HasActiveAudioUnit)
            return PlayAudioUnit(clip, settings);
        if (settings.resumeExisting && Plays(clip))
            return null;

        var longest = 0f;
        foreach (var unit in activeUnits.ToArray())
        {
            longest = Math.Max(longest, unit.Settings.fadeOut ?? 0);
            unit.Stop();
        }

        settings.delay += longest;
        var next = CreateAudioUnit();
        activeUnits.Add(next);
        next.SetupAndPlay(clip, this, settings);
        return next;
    }

    public AudioUnit CreateAudioUnit()
    {
        var unit = AudioUnitFactory.CreateAudioUnit();
        unit.Source!.Output = AudioMixerGroup;
        return unit;
    }

    public AudioSource CreateAudioSource()
    {
        var source = AudioUnitFactory.CreateAudioSource();
        source.Output = AudioMixerGroup;
        return source;
    }

    public void SetupAndPlayAudioUnit(AudioUnit unit, AudioClip clip, AudioUnitSettings settings)
    {
        if (settings.stopExistingAudio)
            StopAndCleanupChannel();
        activeUnits.Add(unit);
        unit.SetupAndPlay(clip, this, settings);
    }

    public void SetupAndReserveAudioUnit(AudioUnit unit, AudioUnitSettings settings)
    {
        if (settings.stopExistingAudio)
            StopAndCleanupChannel();
        activeUnits.Add(unit);
        unit.SetupAndReserve(this, settings);
    }

    /// <summary>Returns the oldest unit that meets the condition; without a condition, the newest unit.</summary>
    public AudioUnit? FindFirstAudioUnit(Func<AudioUnit, bool>? predicate = null) =>
        predicate is null ? activeUnits.LastOrDefault() : activeUnits.Find(x => predicate(x));

    public void GetActiveUnits(List<AudioUnit> into) => into.AddRange(activeUnits);

    public bool IsActiveAudioUnit(AudioUnit unit) => activeUnits.Contains(unit);

    /// <summary>Stops all units. The given fade applies only to units without a fade of their own.</summary>
    public void StopAndCleanupChannel(float? fade = null)
    {
        foreach (var unit in activeUnits.ToArray())
            unit.Stop(unit.Settings.fadeOut is null ? fade : null);
    }

    public void StopAllAudio(float? fade = null) => StopAndCleanupChannel(fade);

    public void RemoveUnit(AudioUnit unit) => activeUnits.Remove(unit);

    public AudioSource AddExtraAudioSource(AudioUnit unit)
    {
        var source = CreateAudioSource();
        unit.ExtraAudioSources.Add(source);
        return source;
    }

    public void RemoveExtraAudioSources(AudioUnit unit)
    {
        foreach (var source in unit.ExtraAudioSources)
            AudioUnitFactory.ReleaseAudioSource(source);
        unit.ExtraAudioSources.Clear();
    }

    public void OnScopeActivationChanged(bool isInactive)
    {
        var units = Snapshot();
        foreach (var unit in units)
            unit.SetScopeInactive(isInactive);
        Host.Current.Lists.Give(units);
    }

    /// <summary>Does nothing, because a pause only changes the volume.</summary>
    public void OnScopePauseChanged(bool isPaused) { }

    public void Start() { }

    public void Disposed() { }

    public (bool Suppressed, float Since, float? Fade) GetSuppressionState()
    {
        var (suppressed, since) = audioScopeActivation.GetSuppressionState();
        return (suppressed, since, IsBackground ? ScopeBackgroundFade : null);
    }

    public virtual void OnAudioTick()
    {
        var units = Snapshot();
        foreach (var unit in units)
        {
            if (unit.IsValid && unit.NeedsToStopAndCleanup())
                unit.Leave(this);
        }
        Host.Current.Lists.Give(units);

        UpdateMuteTransition();
        foreach (var handler in handlers)
            handler.OnAudioTick();
    }

    public void UpdateMuteTransition()
    {
        var units = Snapshot();
        foreach (var unit in units)
            unit.UpdateTick(Host.Current.Time.Delta);
        Host.Current.Lists.Give(units);
    }

    public void AddUpdateHandler(IAudioChannelUpdateHandler handler)
    {
        handlers.Add(handler);
        handler.OnCreate(this);
    }

    private bool Plays(AudioClip clip) => activeUnits.Exists(x => ReferenceEquals(x.Clip, clip));

    /// <summary>Copies the list, because units that stop during a loop change it.</summary>
    private List<AudioUnit> Snapshot()
    {
        var units = Host.Current.Lists.Take<AudioUnit>();
        units.AddRange(activeUnits);
        return units;
    }
}
