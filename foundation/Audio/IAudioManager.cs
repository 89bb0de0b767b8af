using Nightlore.Engine;

namespace Brindle;

/// <summary>The game's sound. Without a scope, requests go to the manager's own channels.</summary>
public interface IAudioManager
{
    void CrossFadeClip(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null);

    /// <summary>Returns the source that plays, or null when the clip already plays and the settings ask to resume it.</summary>
    AudioSource? PlayAudioClip(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null);
    AudioUnit? PlayAudioUnit(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null);
    void PlayOneShotClip(AudioClip clip);
    void SetVolume(AudioChannelType type, float volumeLinear);
    float GetVolumeLinear(AudioChannelType type);

    /// <summary>Plays the sound that opens the game, then the title's music.</summary>
    void PlayStartingBGM(bool playHeroSound = true);
    void StopChannel(AudioChannelType type, IAudioScope? audioScope = null);
    AudioUnit? FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate = null, IAudioScope? audioScope = null);

    /// <summary>Returns the owner's scope, at this priority. Only the scope with the highest priority is heard.</summary>
    IAudioScope CreateScope(int priority, SceneObject? scopeOwner);

    /// <summary>Returns a scope that covers all others. Without an owner, it ends in the next frame unless it gets one.</summary>
    IAudioScope CreateScope(SceneObject? scopeOwner = null);

    /// <summary>The scope that an object or one of its ancestors owns.</summary>
    IAudioScope? GetScope(SceneObject? scopeOwner);
    void ReleaseScope(IAudioScope? scope);
    IAudioScope? GetTopScope();

    /// <summary>All scopes, from the lowest to the one that is heard.</summary>
    IReadOnlyList<IAudioScope> Scopes { get; }
    int ActiveScopesCount { get; }
}
