/*
 * Routes each play request to a channel, either the manager's own or one of a given scope, and
 * recycles the audio sources that the units play through. A stopped unit goes to the cleanup list,
 * fades there under Tick, and is then released, which puts its sources back into the pool. The
 * list of scopes is kept in order of priority with the top one last, and Rearrange tells the
 * scopes and the manager itself which of them is heard. Tick must run every frame, since fades,
 * the end of ownerless scopes and late changes of priority depend on it.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Plays all sounds of the game. Scopes are in a stack, sorted by priority, and only the top one is heard;
/// the manager's own channels are heard while there is no scope.
/// </summary>
public sealed class AudioManager : AudioChannelOwner, IAudioManager, IAudioManagerChannel, IAudioUnitFactory, IAudioManagerInternals, IAudioManagerValidation,
    ITickable, IDisposable
{
    /// <summary>
    /// Master is left out, so no dictionary of channels has an entry for it.
    /// </summary>
    private static readonly AudioChannelType[] playing = [AudioChannelType.BGM, AudioChannelType.Voice, AudioChannelType.SFX, AudioChannelType.Ambient];

    private readonly Host host = Host.Current;
    private readonly ILifetimeScope lifetimeScope;
    private readonly StartupAssetsLifetimeConfiguration? startupAssets;
    private readonly SceneObject root;
    /// <summary>
    /// Units already off their channel that still fade. Nothing else moves their clocks on.
    /// </summary>
    private readonly List<AudioUnit> audioUnitCleanup = [];
    private readonly List<AudioSource> audioSourcePool = [];
    private readonly List<IAudioScope> audioScopes = [];
    private AudioUnit? oneShotAudioUnit;
    /// <summary>
    /// No list has -1 entries, so the first Tick rearranges even without scopes and thereby
    /// activates the manager's own channels.
    /// </summary>
    private int lastScopeCountChecked = -1;

    public AudioManager(Mixer audioMixer, ILifetimeScope lifetimeScope, StartupAssetsLifetimeConfiguration? startupAssets = null)
    {
        (AudioMixer, this.lifetimeScope, this.startupAssets) = (audioMixer, lifetimeScope, startupAssets);
        root = new SceneObject("AudioManager");
        host.Scenes.Persistent.Add(root);
        // Needs AudioMixer to be set already, because the groups are looked up in it. With a null
        // scope the channels follow the manager's own activation.
        audioChannels = CreateAudioChannelsDictionary(null);
        host.Part<PressSounds>().Manager = this;
    }

    public Mixer AudioMixer { get; }
    public IReadOnlyList<IAudioScope> Scopes => audioScopes;
    public int ActiveScopesCount => audioScopes.Count;
    public IReadOnlyList<AudioUnit> AudioUnitCleanup => audioUnitCleanup;
    public IReadOnlyList<AudioSource> AudioSourcesPool => audioSourcePool;

    public void CrossFadeClip(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null) =>
        CrossFadeAudioUnit(clip, type, settings, audioScope);

    public AudioUnit? CrossFadeAudioUnit(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null) =>
        Channel(type, audioScope).CrossFadeAudioUnit(clip, settings);

    public AudioSource? PlayAudioClip(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null) =>
        PlayAudioUnit(clip, type, settings, audioScope)?.Source;

    /// <summary>
    /// Without a scope, a type that has no channel throws. A disposed scope gives null instead.
    /// </summary>
    public AudioUnit? PlayAudioUnit(AudioClip clip, AudioChannelType type, AudioUnitSettings settings, IAudioScope? audioScope = null) =>
        audioScope is null ? Channel(type).PlayAudioUnit(clip, settings) : audioScope.Play(clip, type, settings);

    public void PlayOneShotClip(AudioClip clip)
    {
        if (oneShotAudioUnit is null)
        {
            oneShotAudioUnit = CreateAudioUnit();
            // Sources are handed out at volume 0, and this unit has no channel whose ticks would
            // raise it.
            oneShotAudioUnit.Source!.Volume = 1;
        }
        oneShotAudioUnit.PlayOneShot(clip);
    }

    public void SetVolume(AudioChannelType type, float volumeLinear) => AudioMixer.SetFloat("Volume" + type, Maths.Audio.LinearToDecibel(volumeLinear));

    /// <summary>
    /// Gives 0 when the mixer doesn't know the name, for example VolumeVoice.
    /// </summary>
    public float GetVolumeLinear(AudioChannelType type) =>
        AudioMixer.TryGetFloat("Volume" + type, out var decibels) ? Maths.Audio.DecibelToLinear(decibels) : 0;

    public void PlayStartingBGM(bool playHeroSound = true) => startupAssets.Live()?.PlayAsync(this, playHeroSound).Forget();

    public void StopChannel(AudioChannelType type, IAudioScope? audioScope = null)
    {
        if (audioScope is null)
            Channel(type).StopAllAudio();
        else
            audioScope.StopChannel(type);
    }

    public AudioUnit? FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate = null, IAudioScope? audioScope = null) =>
        audioScope is null ? Channel(type).FindFirstAudioUnit(predicate) : audioScope.FindAudioUnit(type, predicate);

    AudioUnit? IAudioManagerChannel.FindAudioUnit(AudioChannelType type, Func<AudioUnit, bool>? predicate) => FindAudioUnit(type, predicate);

    public AudioChannel? GetChannel(AudioChannelType type, IAudioScope? useScope = null) =>
        useScope is null ? audioChannels.GetValueOrDefault(type) : useScope.GetChannel(type);

    public MixerGroup? GetMixerGroup(AudioChannelType type) => AudioMixer.FindGroup(type.ToString());

    public Dictionary<AudioChannelType, AudioChannel> CreateAudioChannelsDictionary(IAudioScope? scope) =>
        playing.ToDictionary(x => x, x => new AudioChannel(x, GetMixerGroup(x), this, scope, scope ?? (IAudioScopeActivation)this));

    /// <summary>
    /// Returns the scope that already has this very owner, with the new priority, or makes one. The
    /// result isn't necessarily heard: beside scopes of 0 and 2, a new one of 1 lands between them
    /// and stays covered.
    /// </summary>
    public IAudioScope CreateScope(int priority, SceneObject? scopeOwner)
    {
        // The scope of an ancestor isn't reused, because the screen around this one still needs it when this one ends.
        if (scopeOwner != null && audioScopes.Find(x => x.Owners.Contains(scopeOwner!)) is { } existing)
        {
            Reprioritize(existing, priority);
            return existing;
        }

        var scope = lifetimeScope.Resolve<AudioScope>();
        audioScopes.Add(scope);
        scope.SetupScope(priority, scopeOwner);
        // Comes after SetupScope, because the sort reads the priority set there.
        Rearrange();
        return scope;
    }

    /// <summary>
    /// Takes the highest priority in use, but at least 0. With scopes of -1 and 3 the new one gets
    /// 3 and, being the newest of its equals, goes on top.
    /// </summary>
    public IAudioScope CreateScope(SceneObject? scopeOwner = null) =>
        CreateScope(audioScopes.Where(x => x.IsValid).Select(x => x.Priority).Append(0).Max(), scopeOwner);

    /// <summary>
    /// Also finds the scope of an ancestor. The search starts at the bottom, so where two scopes
    /// match, the lower one is returned.
    /// </summary>
    public IAudioScope? GetScope(SceneObject? scopeOwner) => scopeOwner == null ? null : audioScopes.Find(x => x.ContainsOwner(scopeOwner));

    public IAudioScope? GetTopScope() => audioScopes.LastOrDefault();

    /// <summary>
    /// Does nothing for null or once the game is exiting. Otherwise the scope leaves the list
    /// first, so that Rearrange can activate the next one.
    /// </summary>
    public void ReleaseScope(IAudioScope? scope)
    {
        if (scope is null || host.ExitToken.IsCancellationRequested)
            return;
        audioScopes.Remove(scope);
        scope.Dispose();
        Rearrange();
    }

    public void ReleaseTopScope() => ReleaseScope(GetTopScope());

    public void Reprioritize(IAudioScope scope, int priority)
    {
        if (scope.Priority == priority || scope is not AudioScope)
            return;
        // Adding it again at the end makes it the newest of its equals: with A at 1, B and C at 2,
        // raising A to 2 gives B, C, A.
        audioScopes.Remove(scope);
        scope.ChangePriority(priority);
        audioScopes.Add(scope);
        Rearrange();
    }

    public AudioUnit CreateAudioUnit()
    {
        var unit = lifetimeScope.Resolve<AudioUnit>();
        unit.Source = CreateAudioSource();
        return unit;
    }

    public AudioSource CreateAudioSource()
    {
        while (audioSourcePool.Count > 0)
        {
            var pooled = audioSourcePool[0];
            audioSourcePool.RemoveAt(0);
            // An entry that compares equal to null is dropped, and the next one is tried.
            if (pooled != null)
                return pooled;
        }

        var source = new SceneObject("AudioSource", root.Transform).AddComponent<AudioSource>();
        source.PlayOnAwake = false;
        source.Volume = 0;
        return source;
    }

    public void StopAndCleanup(AudioUnit? unit)
    {
        // A unit listed twice would be ticked twice a frame, and its fade would run at double
        // speed.
        if (unit is not null && !audioUnitCleanup.Contains(unit))
            audioUnitCleanup.Add(unit);
    }

    public void Release(AudioUnit? unit)
    {
        if (unit is null)
            return;
        // Must come first: it stops the unit's routine, which could otherwise go on using sources
        // that are back in the pool.
        unit.OnReleased(this);
        foreach (var extra in unit.ExtraAudioSources)
            ReleaseAudioSource(extra);
        unit.ExtraAudioSources.Clear();
        ReleaseAudioSource(unit.Source);
        unit.Source = null;
    }

    public void ReleaseAudioSource(AudioSource? source)
    {
        // A source pooled twice could be handed to two units at once.
        if (source == null || audioSourcePool.Contains(source!))
            return;
        source!.Stop();
        (source.Volume, source.Pitch, source.Loop, source.Clip, source.Mute, source.Output) = (0, 1, false, null, false, null);
        audioSourcePool.Add(source);
    }

    public void Tick()
    {
        // Runs before the channels and scopes, so a unit stopped later in this tick is first
        // handled here in the next one.
        ProcessUnitsCleanup();
        foreach (var channel in audioChannels.Values)
            channel.OnAudioTick();

        // Searches anew after each removal rather than going on through a list that has changed.
        while (audioScopes.FindLast(HasNoOwner) is { } ended)
        {
            audioScopes.Remove(ended);
            ended.Dispose();
        }
        // The count alone would miss ChangePriority and MoveToTop, which alter a scope's priority
        // without sorting.
        if (audioScopes.Count != lastScopeCountChecked || ScopesNeedSorting())
            Rearrange();

        // The count is read on each pass, so a scope added or removed during a tick doesn't break
        // the loop as it would a foreach.
        for (var i = 0; i < audioScopes.Count; i++)
            audioScopes[i].OnScopeTick(audioScopes[^1].Priority);
    }

    /// <summary>
    /// The name only finds the candidate; true requires the very same group object. A group of the
    /// same name in another mixer gives false with the manager's group filled in, and no match
    /// gives BGM and null.
    /// </summary>
    public bool TryGetManagerMixerGroupForAudioSource(AudioSource source, out AudioChannelType type, out MixerGroup? group)
    {
        (type, group) = (AudioChannelType.BGM, null);
        if (source.Output is not { } output)
            return false;
        foreach (var (channelType, channel) in audioChannels)
        {
            if (channel.AudioMixerGroup is not { } own || !own.Name.Equals(output.Name, StringComparison.OrdinalIgnoreCase))
                continue;
            (type, group) = (channelType, own);
            if (ReferenceEquals(own, output))
                return true;
        }
        return false;
    }

    public void Dispose()
    {
        // Another manager may have taken this place since; its entry is left alone.
        if (host.Part<PressSounds>().Manager == this)
            host.Part<PressSounds>().Manager = null;
        if (root != null)
            root.Destroy();
    }

    private static bool HasNoOwner(IAudioScope scope)
    {
        // Changes the scope: destroyed owners are dropped before the count is taken.
        scope.RemoveDestroyedOwners();
        return scope.OwnerCount == 0;
    }

    private AudioChannel Channel(AudioChannelType type, IAudioScope? scope = null) => GetChannel(type, scope)
        ?? throw new ArgumentException($"Nothing plays on the channel {type}; use BGM, SFX, Voice or Ambient.");

    /// <summary>Releases units whose last fade is over; the others go on fading.</summary>
    private void ProcessUnitsCleanup()
    {
        // Goes backwards, so that RemoveAt doesn't shift entries still to be visited.
        for (var i = audioUnitCleanup.Count - 1; i >= 0; i--)
        {
            var unit = audioUnitCleanup[i];
            // A unit stopped at 3 seconds with a fade of 1 has a cleanup time of 4 and stays until
            // its clock reaches that.
            if (unit.CleanupTime < 0 || unit.CleanupTime > unit.AudioTime)
                continue;
            Release(unit);
            audioUnitCleanup.RemoveAt(i);
        }
        foreach (var unit in audioUnitCleanup)
            unit.UpdateTick(host.Time.Delta);
    }

    private bool ScopesNeedSorting()
    {
        for (var i = 1; i < audioScopes.Count; i++)
        {
            // Equal priorities count as sorted, which keeps the newest of them on top.
            if (audioScopes[i - 1].Priority > audioScopes[i].Priority)
                return true;
        }
        return false;
    }

    /// <summary>Of equal priorities the newest is on top, so the sort must be a stable one.</summary>
    private void Rearrange()
    {
        // The array is needed because the query is lazy and would find nothing once the list is
        // cleared.
        var sorted = audioScopes.OrderBy(x => x.IsDisposed).ThenBy(x => x.Priority).ToArray();
        audioScopes.Clear();
        audioScopes.AddRange(sorted);
        lastScopeCountChecked = audioScopes.Count;

        // The manager's own channels take part in the stack as if they lay below all scopes.
        ActivateInStack(audioScopes.Count == 0);
        for (var i = 0; i < sorted.Length; i++)
            sorted[i].ActivateInStack(i == sorted.Length - 1);
    }
}
