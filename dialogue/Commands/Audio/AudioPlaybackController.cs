/*
 * Plays the music, effects and voices of a story through the audio manager and remembers what has
 * to survive a jump in the story. Command handlers, added in OnInitialized, call PlayBGM, PlaySFX
 * and their stops; RunLine and DismissLine look after the voice. The music and the looping effects
 * are kept in playback values, which the snapshot handlers write and read. After reading, the
 * sound is brought into line with those values. Constructor has to run before OnInitialized, which
 * uses the services it stores.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A story's sound: its music, its effects and the voice of each line. It knows what goes on without end, so that
/// going back in the story also brings back the sound.
/// </summary>
public sealed class AudioPlaybackController : DialoguePlaybackBase
{
    /// <summary>
    /// These three describe one piece of music and change together. PlayBGM fills them, StopBGM
    /// empties them, and a snapshot starts the music again from them.
    /// </summary>
    private readonly PlaybackValue<AudioClip?> bgmClip = new("bgmClip", null);
    private readonly PlaybackValue<AudioUnitSettings> bgmSettings = new("bgmSettings", default);
    private readonly BoolPlaybackValue bgmCrossFade = new("bgmCrossFade", false);

    /// <summary>Effects that loop. What ends by itself is not played again.</summary>
    private readonly PlaybackValue<LoopingEffect[]> sfxLoops = new("sfxClip", []);
    private IStoryEventService storyEventService = null!;
    private BGMCommandLoader bgmCommandLoader = null!;
    private SFXCommandLoader sfxCommandLoader = null!;
    private VoiceCommandLoader voiceCommandLoader = null!;
    private AudioUnit? currentVoiceAudioUnit;
    private bool noAudioScope;

    private sealed record LoopingEffect(AudioClip Clip, AudioUnitSettings Settings);

    public IAudioManager AudioManager { get; private set; } = null!;
    public ReplayRecorderHandler RecorderHandler { get; private set; }

    /// <summary>Plays in the audio scope that is active at the moment, as the tutorial does on top of other screens.</summary>
    public bool UseActiveScope { get; set; }

    /// <summary>
    /// A header that names no scope counts as StoryEvent. After RemoveScope the header no longer
    /// matters.
    /// </summary>
    public bool ShouldUseStoryEventScope => !noAudioScope && Presenter?.Headers?.AudioScope is null or DialogueHeaderAudioScopeOptions.StoryEvent;

    [Inject]
    public void Constructor(
        IAudioManager audioManager, IStoryEventService storyEventService,
        VoiceCommandLoader voiceCommandLoader, BGMCommandLoader bgmCommandLoader, SFXCommandLoader sfxCommandLoader)
    {
        (AudioManager, this.storyEventService) = (audioManager, storyEventService);
        (this.voiceCommandLoader, this.bgmCommandLoader, this.sfxCommandLoader) = (voiceCommandLoader, bgmCommandLoader, sfxCommandLoader);
    }

    /// <summary>Null for the audio manager's own channels.</summary>
    public IAudioScope? GetAudioScope() =>
        UseActiveScope ? AudioManager.GetTopScope()
        : ShouldUseStoryEventScope ? storyEventService.CurrentAudioScope
        : null;

    /// <summary>From now on nothing is played in the story's scope.</summary>
    public void RemoveScope() => noAudioScope = true;

    public bool IsAudioClipExisting(AudioChannelType channel, AudioClip? clip) => clip is not null && FindUnit(channel, clip) is not null;

    public void PlayBGM(string? bgmName, bool crossfade, AudioUnitSettings settings, string? preClipName, string? postClipName)
    {
        // An unknown or missing name leaves both the music that plays and the remembered one as
        // they are.
        if (FindClip(bgmName) is not { } clip)
            return;
        settings.stopExistingAudio = true;
        (settings.prePlay, settings.postPlay) = (FindClip(preClipName), FindClip(postClipName));
        Log("BGM", bgmName ?? "");
        (bgmClip.Value, bgmSettings.Value, bgmCrossFade.Value) = (clip, settings, crossfade);
        PlayOrCrossfadeAudio(AudioChannelType.BGM, clip, crossfade, settings);
    }

    public void StopBGM(string? bgmName, float? fadeOut, RoutineCancellationToken token = default)
    {
        var clip = FindClip(bgmName);
        // Only the remembered music is forgotten. Stopping a clip that has already been replaced
        // mustn't erase its successor from the snapshots.
        if (clip is not null && ReferenceEquals(clip, bgmClip.Value))
            (bgmClip.Value, bgmSettings.Value, bgmCrossFade.Value) = (null, default, false);
        // A cancelled token spares only the sound. The music is already forgotten by then, so a
        // later snapshot won't bring it back.
        if (clip is not null && !token.IsCancellationRequested)
            FindUnit(AudioChannelType.BGM, clip)?.Stop(fadeOut);
    }

    public AudioUnit? PlaySFX(string? sfxName, string? preClip, string? postClip, AudioUnitSettings settings)
    {
        if (FindClip(sfxName) is not { } clip)
            return null;
        (settings.prePlay, settings.postPlay) = (FindClip(preClip), FindClip(postClip));
        // With both off, an effect starts beside those already playing, even beside the same clip.
        settings.stopExistingAudio = settings.resumeExisting = false;
        Log("SFX", sfxName ?? "");
        // Comes after the settings are complete, because a snapshot starts the loop again with
        // just what is stored here, intro and outro included.
        if (settings.LoopForever)
            sfxLoops.Value = [.. Loops, new(clip, settings)];
        return AudioManager.PlayAudioUnit(clip, AudioChannelType.SFX, settings, GetAudioScope());
    }

    public void StopSFX(string? sfxName, float fadeOut, RoutineCancellationToken token = default)
    {
        if (FindClip(sfxName) is not { } clip)
            return;
        // As with music, the loop is forgotten even if the token is cancelled and nothing is
        // stopped.
        if (Array.Find(Loops, x => x.Clip == clip) is { } loop)
            sfxLoops.Value = [.. Loops.Where(x => x != loop)];
        if (!token.IsCancellationRequested)
            FindUnit(AudioChannelType.SFX, clip)?.Stop(fadeOut);
    }

    public void PlayVoice(AudioClip clip, float? overrideVoiceVolume = null) => currentVoiceAudioUnit = ReplayVoice(clip, overrideVoiceVolume);

    /// <summary>
    /// Leaves currentVoiceAudioUnit alone, unlike PlayVoice, so the caller has to keep the unit if
    /// it needs it. The flag makes a new voice cut off the one before.
    /// </summary>
    public AudioUnit? ReplayVoice(AudioClip clip, float? overrideVoiceVolume = null) =>
        AudioManager.PlayAudioUnit(clip, AudioChannelType.Voice, new() { stopExistingAudio = true, overrideVolume = overrideVoiceVolume }, GetAudioScope());

    public void StopVoice() => AudioManager.StopChannel(AudioChannelType.Voice, GetAudioScope());

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        // A line without a voice mustn't keep the unit of the line before.
        currentVoiceAudioUnit = null;
        try
        {
            if (line is not { SkipLine: false, Voice: { } voice })
                return;
            Log("Voice", line.VoiceAddress ?? "");
            PlayVoice(voice, line.VoiceVolume);
            line.VoiceAudioUnit = currentVoiceAudioUnit;
        }
        finally
        {
            // Runs on the early return and after an exception too, so the dialogue isn't left
            // waiting for this line. It doesn't wait for the voice to end.
            onDialogueLineFinished?.Invoke();
        }
    }

    public override void DismissLine(Action? onDismissalComplete)
    {
        if (Presenter?.CurrentLine is { } line)
        {
            // The next line continues without a pause.
            if (line is { SkipLine: false, WasAppendingLine: false })
                StopVoice();
            (line.VoiceAudioUnit, line.OnVoiceAudioUnitCreated) = (null, null);
        }
        base.DismissLine(onDismissalComplete);
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        var presenter = Presenter!;
        presenter.AddCommandHandler(new BGMPlaybackCommandHandler(storyEventService.CreateCommandKey<BGMCommandKey>(), this, bgmCommandLoader));
        presenter.AddCommandHandler(new SFXPlaybackCommandHandler(storyEventService.CreateCommandKey<SFXCommandKey>(), this, sfxCommandLoader));
        presenter.AddCommandHandler(new VoicePlaybackCommandHandler(storyEventService.CreateCommandKey<VoiceCommandKey>(), voiceCommandLoader, this));
        // RemoveScope has to be called before this point if the scope shouldn't be registered at
        // all.
        if (!noAudioScope && presenter.Headers?.AudioScope is DialogueHeaderAudioScopeOptions.StoryEvent and var scope)
            storyEventService.RegisterForAudioScope(presenter.SceneObject, scope);
        RecorderHandler = presenter.CreateReplayRecorderHandler(nameof(AudioPlaybackController), SceneObject, SnapshotWriteHandler, SnapshotReadHandler);
    }

    private LoopingEffect[] Loops => sfxLoops.Value ?? [];

    private void SnapshotWriteHandler(SnapshotWriterScope writer)
    {
        // A loop may have ended without StopSFX, for instance with its channel. Such loops are
        // dropped before writing, or going back would start them again.
        if (Array.Exists(Loops, x => !IsAudioClipExisting(AudioChannelType.SFX, x.Clip)))
            sfxLoops.Value = [.. Loops.Where(x => IsAudioClipExisting(AudioChannelType.SFX, x.Clip))];
        bgmClip.Write(writer);
        bgmSettings.Write(writer);
        bgmCrossFade.Write(writer);
        sfxLoops.Write(writer);
    }

    private void SnapshotReadHandler(SnapshotReaderScope reader)
    {
        // The order has to match SnapshotWriteHandler. All values are read before anything plays,
        // as the music needs its clip, settings and crossfade together.
        bgmClip.Read(reader);
        bgmSettings.Read(reader);
        bgmCrossFade.Read(reader);
        sfxLoops.Read(reader);
        PlayBGMFromSnapshot();
        PlaySFXFromSnapshot();
    }

    private void PlayBGMFromSnapshot()
    {
        // No clip means that there was silence at that point, so music from elsewhere in the story
        // has to stop.
        if (bgmClip.Value is { } clip)
            PlayOrCrossfadeAudio(AudioChannelType.BGM, clip, bgmCrossFade.Value, bgmSettings.Value);
        else
            AudioManager.StopChannel(AudioChannelType.BGM, GetAudioScope());
    }

    /// <summary>What loops there and here goes on, so that rain doesn't stumble.</summary>
    private void PlaySFXFromSnapshot()
    {
        var scope = GetAudioScope();
        // Starts with every remembered loop as wanted and strikes out those that are already
        // heard. With Rain, Rain and Wind remembered and Rain and Fire playing, one Rain goes on,
        // Fire is stopped, and the other Rain and Wind are started.
        var (wanted, surplus) = (Loops.ToList(), new List<AudioUnit>());
        AudioManager.FindAudioUnit(AudioChannelType.SFX, x =>
        {
            // The var pattern always matches and only names the index, which is -1 for a loop that
            // isn't wanted. Effects that end by themselves are left to do so.
            if (x.Settings.LoopForever && wanted.FindIndex(y => y.Clip == x.Clip) is var at)
            {
                if (at < 0)
                    surplus.Add(x);
                else
                    wanted.RemoveAt(at);
            }
            // The search is used to visit the units, and a match would end it early.
            return false;
        }, scope);
        // Stopped only after the search, so that the units don't change while they are being gone
        // through.
        surplus.ForEach(static x => x.Stop());
        foreach (var loop in wanted)
            AudioManager.PlayAudioUnit(loop.Clip, AudioChannelType.SFX, loop.Settings, scope);
    }

    private void PlayOrCrossfadeAudio(AudioChannelType channel, AudioClip clip, bool crossfade, AudioUnitSettings settings)
    {
        if (crossfade)
            AudioManager.CrossFadeClip(clip, channel, settings, GetAudioScope());
        else
            AudioManager.PlayAudioClip(clip, channel, settings, GetAudioScope());
    }

    /// <summary>
    /// Searches the scope that applies now, so a unit started in another scope isn't found.
    /// </summary>
    private AudioUnit? FindUnit(AudioChannelType channel, AudioClip clip) =>
        AudioManager.FindAudioUnit(channel, x => ReferenceEquals(x.Clip, clip), GetAudioScope());

    /// <summary>
    /// The name is the key under which a loader registered the clip. Null covers an empty name,
    /// missing resources and an unknown clip alike, and the callers then play or stop nothing.
    /// </summary>
    private AudioClip? FindClip(string? name) => string.IsNullOrEmpty(name) ? null : Resources?.GetAssetOrDefault<AudioClip>(name);
}
