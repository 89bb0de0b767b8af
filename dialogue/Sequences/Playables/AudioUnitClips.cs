using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What becomes of a sound at the end of its clip.</summary>
public enum PostPlaybackState
{
    LeaveAsIs = 0,
    Stop = 1,
}

/// <summary>
/// A sound that begins when the timeline first plays into the clip, once in the life of the sequence. Its ease-in and ease-out are its fades.
/// </summary>
public abstract class AudioUnitClipBase : TimelineClip
{
    private const float FadePauseSeconds = 0.5f;

    [Authored] private AudioClip clip = null!;
    [Authored] private bool m_StopPlayingExistingAudio = true;
    [Authored] private PostPlaybackState m_PostPlaybackState;
    private bool once;

    public AudioClip Clip => clip;
    public AudioChannelType InternalChannel { get; internal set; }

    protected override double? NaturalLength => clip.Length;

    protected override void Show(TimelineDirector director, in TimelineFrame frame)
    {
        if (once || Weight <= 0 && EaseIn <= 0)
            return;
        once = true;
        if (director.GetAudioSequenceDirector() is not { } audio)
            return;
        var settings = new AudioUnitSettings
        {
            stopExistingAudio = m_StopPlayingExistingAudio, fadeIn = (float)EaseIn, fadeOut = (float)EaseOut, fadePause = FadePauseSeconds,
        };
        SetUp(ref settings);
        var unit = InternalChannel == AudioChannelType.BGM ? audio.CrossFadeBGM(clip, settings) : audio.PlayAudioClip(clip, InternalChannel, settings);
        if (m_PostPlaybackState == PostPlaybackState.Stop)
            unit?.StopScheduledTime((float)(Length - EaseOut), (float)EaseOut);
    }

    protected abstract void SetUp(ref AudioUnitSettings settings);
}

public sealed class BGMClip : AudioUnitClipBase
{
    [Authored] private AudioClip? preLoopSound;
    [Authored] private AudioClip? postLoopSound;
    [Authored] private int loopTimes = -1;
    [Authored] private bool m_ResumeExisting;

    protected override void SetUp(ref AudioUnitSettings settings) =>
        (settings.prePlay, settings.postPlay, settings.loopTimes, settings.resumeExisting) = (preLoopSound, postLoopSound, loopTimes, m_ResumeExisting);
}

public sealed class SFXClip : AudioUnitClipBase
{
    [Authored] private AudioClip? preLoopSound;

    /// <summary>Never played behind a loop without end.</summary>
    [Authored] private AudioClip? postLoopSound;
    [Authored] private bool resumeExisting;
    [Authored] private int loopTimes;

    protected override void SetUp(ref AudioUnitSettings settings) =>
        (settings.prePlay, settings.postPlay, settings.loopTimes, settings.resumeExisting) = (preLoopSound, postLoopSound, loopTimes, resumeExisting);
}

public sealed class VoiceClip : AudioUnitClipBase
{
    protected override void SetUp(ref AudioUnitSettings settings) { }
}

public class AudioUnitClip : AudioUnitClipBase
{
    [Authored] private int loopTimes = -1;
    [Authored] private bool m_Restart;

    protected override void SetUp(ref AudioUnitSettings settings) => (settings.loopTimes, settings.resumeExisting) = (loopTimes, m_Restart);
}

public sealed class PrePostLoopedAudioUnitClip : AudioUnitClip
{
    [Authored] private AudioClip? m_PreLoop;
    [Authored] private AudioClip? m_PostLoop;

    protected override void SetUp(ref AudioUnitSettings settings)
    {
        base.SetUp(ref settings);
        (settings.prePlay, settings.postPlay) = (m_PreLoop, m_PostLoop);
    }
}
