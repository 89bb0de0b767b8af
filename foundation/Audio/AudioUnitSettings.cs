using Nightlore.Engine;

namespace Brindle;

/// <summary>What a play request asks for. All zero: the clip once, at once, as it is.</summary>
public struct AudioUnitSettings
{
    public bool stopExistingAudio;

    /// <summary>Starts nothing when the channel plays the clip already.</summary>
    public bool resumeExisting;
    public float delay;

    /// <summary>Runs after the first one; below 0 without end.</summary>
    public int loopTimes;
    public AudioClip? prePlay;
    public AudioClip? postPlay;
    public Action? onFinish;
    public float fadeIn;
    public float? fadeOut;

    /// <summary>How long pauses and screens that cover the own one take to silence it.</summary>
    public float fadePause;
    public float? overrideVolume;

    public bool LoopForever
    {
        readonly get => loopTimes < 0;
        set => loopTimes = value ? -1 : 0;
    }
}
