using Nightlore.Engine;

namespace Brindle;

/// <summary>The settings of a play request. The default plays the clip once, immediately and unchanged.</summary>
public struct AudioUnitSettings
{
    public bool stopExistingAudio;

    /// <summary>Starts nothing when the channel plays the clip already.</summary>
    public bool resumeExisting;
    public float delay;

    /// <summary>The number of repeats after the first playback; below 0, the clip repeats for ever.</summary>
    public int loopTimes;
    public AudioClip? prePlay;
    public AudioClip? postPlay;
    public Action? onFinish;
    public float fadeIn;
    public float? fadeOut;

    /// <summary>Seconds in which the sound fades out when it is paused or another screen covers its own.</summary>
    public float fadePause;
    public float? overrideVolume;

    public bool LoopForever
    {
        readonly get => loopTimes < 0;
        set => loopTimes = value ? -1 : 0;
    }
}
