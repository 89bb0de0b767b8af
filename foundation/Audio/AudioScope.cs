/*
 * Holds the channels, owners and priority of one place in the manager's stack of scopes. The
 * manager calls SetupScope after construction, then ticks the scope and switches it on or off as
 * the order changes. Priority is only stored here; the manager sorts by it. Once the last owner is
 * gone, the manager's Tick disposes the scope, and its sounds fade out.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>The sound of one screen, story or film.</summary>
public sealed class AudioScope : AudioChannelOwner, IAudioScope
{
    /// <summary>Seconds in which effects fade at the end, so that the click that closes the screen stays audible.</summary>
    private const float EffectsFade = 0.5f;

    private readonly IAudioManager audioManager;
    private readonly List<SceneObject> owners = [];

    public AudioScope(IAudioManager audioManager)
    {
        this.audioManager = audioManager;
        // Passing this scope makes the channels follow its pauses and covering, not the manager's.
        // A manager of another kind leaves the scope without channels.
        audioChannels = (audioManager as IAudioManagerChannel)?.CreateAudioChannelsDictionary(this) ?? [];
    }

    public bool IsDisposed { get; private set; }
    public bool IsValid => !IsDisposed;
    public int Priority { get; private set; }
    public IReadOnlyList<SceneObject> Owners => owners;
    public int OwnerCount => owners.Count;

    public void SetupScope(int priority, SceneObject? owner)
    {
        IsDisposed = false;
        Priority = priority;
        AddOwner(owner);
    }

    /// <summary>
    /// The object itself or an ancestor must be an owner; null never matches.
    /// </summary>
    public bool ContainsOwner(SceneObject? item) =>
        item != null && owners.Exists(x => x != null && item!.Transform.IsChildOf(x.Transform));

    public void AddOwner(SceneObject? owner)
    {
        if (owner != null && !owners.Contains(owner!))
            owners.Add(owner!);
    }

    /// <summary>
    /// Compares references, so that an object already destroyed can still be removed.
    /// </summary>
    public void RemoveOwner(SceneObject? owner) => owners.RemoveAll(x => ReferenceEquals(x, owner));

    public void RemoveDestroyedOwners() => owners.RemoveAll(static x => x.IsDestroyed);

    /// <summary>
    /// Null after disposal. A type without a channel, such as Master, throws here, whereas
    /// GetChannel returns null for it.
    /// </summary>
    public AudioUnit? Play(AudioClip clip, AudioChannelType type, AudioUnitSettings settings) =>
        IsDisposed ? null : audioChannels[type].PlayAudioUnit(clip, settings);

    public AudioUnit? Reserve(AudioChannelType type, AudioUnitSettings settings) =>
        IsDisposed ? null : audioChannels[type].ReserveAudioUnit(settings);

    public AudioUnit? FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate = null) => audioChannels[type].FindFirstAudioUnit(predicate);

    public AudioChannel? GetChannel(AudioChannelType type) => audioChannels.GetValueOrDefault(type);

    public void StopChannel(AudioChannelType type) => audioChannels[type].StopAllAudio();

    public void OnScopeTick(int highestPriority)
    {
        foreach (var channel in audioChannels.Values)
            channel.OnAudioTick();
    }

    /// <summary>
    /// Takes effect in the stack when the manager next sorts, at the latest in its Tick if the
    /// order is now wrong.
    /// </summary>
    public void ChangePriority(int priority) => Priority = priority;

    public void MoveToTop()
    {
        var scopes = audioManager.Scopes;
        // With priorities 0 and 3 the lower scope gets 4. The scope already on top keeps its
        // number, so repeated calls don't raise it.
        if (scopes.Count > 0 && !ReferenceEquals(scopes[^1], this))
            Priority = scopes.Max(x => x.Priority) + 1;
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        // Set before the channels stop, so that a callback for the end of a sound can't start a
        // new one here, and a nested Dispose returns at once.
        IsDisposed = true;
        foreach (var (type, channel) in audioChannels)
        {
            // Music and effects get a fade of their own; voices and ambience pass null, which sets
            // none here.
            channel.StopAllAudio(type switch
            {
                AudioChannelType.BGM => AudioManagerConstants.FadeDefaultTime,
                AudioChannelType.SFX => EffectsFade,
                _ => null,
            });
        }
        // Leaves the owner count at 0, so a scope disposed directly is also taken off the stack by
        // the manager's next Tick.
        owners.Clear();
    }
}
