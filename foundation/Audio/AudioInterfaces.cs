using Nightlore.Engine;

namespace Brindle;

public interface IAudioManagerChannel
{
    Dictionary<AudioChannelType, AudioChannel> CreateAudioChannelsDictionary(IAudioScope? scope);
    AudioChannel? GetChannel(AudioChannelType type, IAudioScope? useScope = null);
    AudioUnit? FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate = null);
    AudioUnit? CrossFadeAudioUnit(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null);
    AudioUnit? PlayAudioUnit(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null);
    MixerGroup? GetMixerGroup(AudioChannelType type);
    Mixer AudioMixer { get; }
}

/// <summary>Creates units and their sources, and releases them.</summary>
public interface IAudioUnitFactory
{
    AudioUnit CreateAudioUnit();

    /// <summary>Lets a stopped unit fade out; then it is released.</summary>
    void StopAndCleanup(AudioUnit? unit);
    void Release(AudioUnit? unit);
    AudioSource CreateAudioSource();
    void ReleaseAudioSource(AudioSource? source);
}

public interface IAudioManagerInternals
{
    IReadOnlyList<AudioUnit> AudioUnitCleanup { get; }
    IReadOnlyList<AudioSource> AudioSourcesPool { get; }
}

public interface IAudioManagerValidation
{
    /// <summary>
    /// True when the source plays to one of the manager's groups. If not, <paramref name="group"/> is the manager's group of the same name, if there is one.
    /// </summary>
    bool TryGetManagerMixerGroupForAudioSource(AudioSource source, out AudioChannelType type, out MixerGroup? group);
}

/// <summary>Whether a screen's sound is covered by another screen, or paused.</summary>
public interface IAudioScopeActivation
{
    bool Active { get; }

    /// <summary>The game time at which another screen covered this one, or -1.</summary>
    float InactiveTime { get; }
    bool Paused { get; }

    /// <summary>Game time of the earliest pause in force, or -1.</summary>
    float PauseTime { get; }
    void ActivateInStack(bool activated);
    void Pause(SceneObject? owner = null);
    void Resume(SceneObject? owner = null);
    (bool Suppressed, float Since) GetSuppressionState();
}

public interface IAudioChannelUpdateHandler
{
    void OnCreate(AudioChannel channel);
    void OnAudioTick();
}

/// <summary>The channels of one screen, story or film. It ends with its last owner.</summary>
public interface IAudioScope : IDisposable, IAudioScopeActivation
{
    bool IsValid { get; }
    int Priority { get; }
    IReadOnlyList<SceneObject> Owners { get; }
    void SetupScope(int priority, SceneObject? owner);
    bool IsDisposed { get; }

    /// <summary>True when the object is an owner or a descendant of one.</summary>
    bool ContainsOwner(SceneObject? item);
    void AddOwner(SceneObject? owner);
    void RemoveOwner(SceneObject? owner);
    int OwnerCount { get; }
    AudioUnit? Play(AudioClip clip, AudioChannelType type, AudioUnitSettings settings);

    /// <summary>A unit whose source the caller fills and plays.</summary>
    AudioUnit? Reserve(AudioChannelType type, AudioUnitSettings settings);
    AudioUnit? FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate = null);
    AudioChannel? GetChannel(AudioChannelType type);
    void StopChannel(AudioChannelType type);
    void OnScopeTick(int highestPriority);
    void RemoveDestroyedOwners();
    void ChangePriority(int priority);
    void MoveToTop();
}
