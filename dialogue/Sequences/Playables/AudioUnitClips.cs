using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What becomes of a sound at the end of its clip.</summary>
public enum PostPlaybackState
{
    LeaveAsIs = 0,
    Stop = 1,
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
