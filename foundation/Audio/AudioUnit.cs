using System.Collections;
using Nightlore.Engine;

namespace Brindle;

public enum AudioUnitProgress
{
    Start = 0,
    Pre = 1,
    Main = 2,
    Post = 3,
    Done = 4,
}

/// <summary>
/// One play request: an intro, the clip with its repeats, an outro, and the volume that follows from fades, pauses and covering screens.
/// Its clock counts game time from the request on, including the delay.
/// </summary>
public sealed class AudioUnit(IRoutineFactory routineFactory)
{
    private const bool BGMRestartsWhenScopeBecomesActive = true;
    private const float Never = -1;

    /// <summary>Seconds by which playback may be behind the game's clock, added so that the end of a sound isn't cut off.</summary>
    private const float Slack = 0.1f;

    private AudioUnitSettings settings;
    private Routine? playingRoutine;
    private AudioSource? outro;
    private float startTime;
    private double time;
    private float pauseTime = Never;
    private bool audioSourceFinallyPlaying;
    private bool isFinished;

    public AudioClip? Clip { get; private set; }
    public AudioChannel? Channel { get; private set; }
    public AudioSource? Source { get; internal set; }
    public List<AudioSource> ExtraAudioSources { get; } = [];
    public AudioUnitSettings Settings => settings;
    public AudioUnitProgress Progress { get; private set; }

    /// <summary>The length of the whole playback, or -1 when it has no end.</summary>
    public float ExitTime { get; private set; } = Never;

    /// <summary>The time at which it was stopped or is to stop, or -1.</summary>
    public float StopTime { get; private set; } = Never;
    public float AudioTime => (float)time;
    public float PlayedTimeSinceGameStart => startTime;
    public bool PauseSelf { get; private set; }

    /// <summary>True until the unit is released.</summary>
    public bool IsValid => Channel is not null;
    public bool IsActive => Channel?.IsActiveAudioUnit(this) ?? false;
    public bool SourcePlaying => Source != null && Source!.IsPlaying;
    public float SourceVolume => Source != null ? Source!.Volume : 0;
    public AudioChannelType ChannelType => Channel?.Type ?? default;

    /// <summary>Called once, at the natural end or when stopped. Setting adds a callback.</summary>
    public Action? OnFinish
    {
        get => settings.onFinish;
        set => settings.onFinish += value;
    }

    private bool IsOutroPlaying => Progress == AudioUnitProgress.Post && outro is { IsPlaying: true };

    private static float Now => (float)Host.Current.Time.Seconds;

    public void SetupAndPlay(AudioClip clip, AudioChannel channel, AudioUnitSettings settings)
    {
        Clip = clip;
        Setup(channel, settings);
        ExitTime = CalculateEndLength();
        Source!.SceneObject.Name = $"[{channel.Type}] {clip.Name}";
        StartUpdating();
    }

    public void SetupAndReserve(AudioChannel channel, AudioUnitSettings settings)
    {
        Setup(channel, settings);
        Source!.SceneObject.Name = $"[{channel.Type}] Reserved";
    }

    public void Setup(AudioChannel channel, AudioUnitSettings settings)
    {
        this.settings = settings;
        Channel = channel;
        startTime = Now;
        time = 0;
        audioSourceFinallyPlaying = isFinished = false;
        pauseTime = ExitTime = StopTime = Never;
        Source!.Loop = settings.loopTimes < 0;
    }

    public void Restart()
    {
        Progress = AudioUnitProgress.Start;
        startTime = Now;
        if (pauseTime >= 0)
            pauseTime = (float)Math.Max(pauseTime - time, 0);
        time = 0;
        audioSourceFinallyPlaying = false;
        ExitTime = CalculateEndLength();
        Source!.Stop();
        Source.Clip = null;
        Channel!.RemoveExtraAudioSources(this);
        StartUpdating();
    }

    /// <summary>Takes the unit off its channel. The sources play on until the fade is over; then the manager releases the unit.</summary>
    public void Stop(float? fadeOut = null)
    {
        if (Channel is not { } channel)
            return;
        StopTime = (float)time;
        if (fadeOut is { } fade)
            SetFadeOut(fade);
        Leave(channel);
    }

    public void StopScheduledTime(float time, float? fadeOut = null)
    {
        if (Channel is null)
            return;
        StopTime = time;
        if (fadeOut is { } fade)
            SetFadeOut(fade);
    }

    public void SetFadeOut(float fade) => settings.fadeOut = fade;

    public void SetPause(bool value, float fade = -1)
    {
        if (value == PauseSelf)
            return;
        PauseSelf = value;
        if (fade >= 0)
            settings.fadePause = fade;
        pauseTime = (float)time;
    }

    /// <summary>Plays a clip in addition to the unit's own.</summary>
    public void PlayOneShot(AudioClip clip)
    {
        Source!.PlayOneShot(clip);
        Source.SceneObject.Name = $"OneShot {clip.Name}";
    }

    public float GetLocalTime() => (float)time - settings.delay;

    public float CalculateEndLength() => settings.loopTimes < 0
        ? Never
        : settings.delay + Length(settings.prePlay) + Length(Clip) * (settings.loopTimes + 1) + Length(settings.postPlay);

    /// <summary>The time at which the last fade begins, without the delay; below 0 when there is none.</summary>
    public float GetExitOrStopFadeLocalTime() => (StopTime >= 0 ? StopTime : ExitTime - (settings.fadeOut ?? 0)) - settings.delay;

    /// <summary>The time at which the unit leaves its channel, without the delay.</summary>
    public float GetReleaseAudioLocalTime() => Math.Min(
        ExitTime >= 0 ? ExitTime + Slack - settings.delay : float.PositiveInfinity,
        StopTime >= 0 ? StopTime - settings.delay : float.PositiveInfinity);

    public bool NeedsToStopAndCleanup() => GetReleaseAudioLocalTime() < GetLocalTime();

    /// <summary>The time at which the last fade is over.</summary>
    public float CleanupTime
    {
        get
        {
            var stopped = StopTime >= 0 ? StopTime + (settings.fadeOut ?? 0) : float.MaxValue;
            return ExitTime >= 0 ? Math.Min(stopped, ExitTime + Slack) : stopped;
        }
    }

    public static double CalculateClipDSPTime(AudioClip clip, double dspTime, double offset) => dspTime + offset + (double)clip.SampleCount / clip.SampleRate;

    /// <summary>Sets the volume of this frame, then moves the clock on.</summary>
    public void UpdateTick(float dt)
    {
        // A reserved unit isn't started by a routine, so its clock waits here. Once it is stopped, the clock must run, or its fade never ends.
        if (!audioSourceFinallyPlaying && StopTime < 0)
        {
            startTime = Now;
            time = 0;
        }

        var local = GetLocalTime();
        var level = local < 0 ? 0 : settings.fadeIn > 0 ? Math.Clamp(local / settings.fadeIn, 0, 1) : 1;
        SetSourcesVolume(UpdateBlendingAndPausing(BlendExitTime(local, level)));
        time += dt;
    }

    public float BlendExitTime(float localTime, float blend)
    {
        // A unit that is stopped before its delay is over is never heard.
        var stop = GetExitOrStopFadeLocalTime();
        if (stop < 0)
            return StopTime < 0 ? blend : 0;
        if (settings.fadeOut is { } fadeOut and not 0)
            return blend * (1 - Math.Clamp((localTime - stop) / fadeOut, 0, 1));
        return localTime < stop || StopTime < 0 ? blend : 0;
    }

    /// <summary>
    /// Music that begins while its scope is covered stays silent until the scope is on top. Effects and voices are heard, as they belong to the moment.
    /// An effect or a voice that ends by itself plays on when another screen covers its own, such as the sound of the press that opened the screen.
    /// </summary>
    public float UpdateBlendingAndPausing(float blend)
    {
        var (isSuppressed, since, channelFade) = Channel?.GetSuppressionState() ?? default;
        if (isSuppressed && since <= startTime && Channel!.IsBackground)
            return 0;
        var ringsOut = ChannelType is AudioChannelType.SFX or AudioChannelType.Voice && ExitTime >= 0 && Channel is { IsPaused: false };
        isSuppressed &= since >= startTime && !ringsOut;
        var reference = pauseTime;
        var fade = settings.fadePause;
        if (isSuppressed && (reference < 0 || since - startTime < reference))
        {
            reference = since - startTime;
            fade = channelFade ?? fade;
        }
        if (reference < 0)
            return blend;

        var isSilent = PauseSelf || isSuppressed;
        var part = fade > 0 ? Math.Clamp(((float)time - reference) / fade, 0, 1) : time >= reference ? 1 : 0;
        return blend * (isSilent ? 1 - part : part);
    }

    /// <summary>Restarts music and ambience when their screen is on top again.</summary>
    public void SetScopeInactive(bool isInactive, bool dontNotify = false)
    {
        if (Channel is { IsBackground: true } && !isInactive && BGMRestartsWhenScopeBecomesActive && Clip is not null)
            Restart();
    }

    /// <summary>Does nothing, because pauses of a scope only change the volume.</summary>
    public void SetScopePaused(bool isPaused, bool dontNotify = false) { }

    public void SetVirtualPaused(bool isPaused, bool dontNotify = false) { }

    public void NotifyFinished()
    {
        if (isFinished || !IsActive)
            return;
        isFinished = true;
        settings.onFinish.Tell("the end of a sound");
    }

    public void OnReleased(IAudioUnitFactory factory) => CleanupState(factory);

    public void CleanupState(IAudioUnitFactory factory)
    {
        Clip = null;
        Channel = null;
        settings = default;
        Progress = AudioUnitProgress.Start;
        routineFactory.StopAndNullRoutine(ref playingRoutine);
        PauseSelf = audioSourceFinallyPlaying = false;
        time = 0;
        pauseTime = ExitTime = StopTime = Never;
    }

    /// <summary>Hands the unit to the manager, which lets it fade out. The callbacks for the end are called first.</summary>
    internal void Leave(AudioChannel channel)
    {
        NotifyFinished();
        channel.AudioUnitFactory.StopAndCleanup(this);
        channel.RemoveUnit(this);
    }

    private void StartUpdating()
    {
        routineFactory.StopAndNullRoutine(ref playingRoutine);
        playingRoutine = routineFactory.StartRoutine(Update());
        UpdateTick(0);
    }

    private IEnumerator Update()
    {
        audioSourceFinallyPlaying = true;
        outro = null;
        var position = 0;
        var loopsLeft = settings.loopTimes;
        if (settings.delay > 0)
            yield return Pause.Seconds(settings.delay);

        while (Progress < AudioUnitProgress.Done && Source != null)
        {
            if (Progress == AudioUnitProgress.Main && loopsLeft >= 1)
            {
                var now = Source!.TimeSamples;
                if (now < position)
                    Source.Loop = --loopsLeft > 0;
                position = now;
            }

            if (Source!.IsPlaying || IsOutroPlaying)
            {
                yield return null;
                continue;
            }

            Source.Loop = false;
            Source.Stop();
            Source.Clip = null;
            while (Source.Clip is null && Progress < AudioUnitProgress.Done && !IsOutroPlaying)
                BeginNextPhase(loopsLeft);
        }

        playingRoutine = null;
        if (Progress == AudioUnitProgress.Done && settings.loopTimes >= 0)
            Stop();
    }

    private void BeginNextPhase(int loopsLeft)
    {
        switch (Progress++)
        {
            case AudioUnitProgress.Start when settings.prePlay is { } intro:
                var extra = Channel!.AddExtraAudioSource(this);
                extra.Clip = intro;
                extra.Play();
                break;
            case AudioUnitProgress.Pre:
                Source!.Clip = Clip;
                Source.Loop = Clip is not null && (settings.loopTimes < 0 || loopsLeft > 0);
                if (settings.prePlay is { } before && ExtraAudioSources.Count > 0)
                    Source.PlayScheduled(CalculateClipDSPTime(before, ExtraAudioSources[^1].StartTime, 0));
                else
                    Source.Play();
                if (settings.postPlay is { } after && Clip is { } main && !settings.LoopForever)
                {
                    outro = Channel!.AddExtraAudioSource(this);
                    outro.Clip = after;
                    outro.PlayScheduled(Source.StartTime + main.Length * (settings.loopTimes + 1));
                }
                break;
        }
    }

    private void SetSourcesVolume(float level)
    {
        level *= settings.overrideVolume ?? 1;
        if (Source != null)
            Source!.Volume = level;
        foreach (var source in ExtraAudioSources)
        {
            if (source != null)
                source.Volume = level;
        }
    }

    private static float Length(AudioClip? clip) => (float)(clip?.Length ?? 0);

    public override string ToString() => Clip?.Name ?? "";

    public static string GetSourceString(AudioSource? source) => source == null
        ? ""
        : string.Format("t:{0:0.0}, clip:{1} play:{2}, mute:{3}, vol:{4:0.0}", source!.Time, source.Clip?.Name, source.IsPlaying, source.Mute, source.Volume);
}
