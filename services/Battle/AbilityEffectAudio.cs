using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The sound of an ability's effect, and a second one that answers it.</summary>
public sealed class AbilityEffectAudio : Component
{
    [Authored] private AudioClip? clip;
    [Authored] private AudioClip? second;

    /// <summary>Seconds between both.</summary>
    [Authored] private float secondAfter;

    /// <summary>1 is as recorded.</summary>
    [Authored] private float volume = 1;
    [Authored] private bool isVoice;

    public AudioClip? Clip => clip;

    public void Play(IAudioManager audio, float battleSpeed)
    {
        var settings = new AudioUnitSettings { overrideVolume = volume };
        var channel = isVoice ? AudioChannelType.Voice : AudioChannelType.SFX;
        if (clip is not null)
            audio.PlayAudioClip(clip, channel, settings, audio.GetTopScope());
        settings.delay = secondAfter / battleSpeed;
        if (second is not null)
            audio.PlayAudioClip(second, channel, settings, audio.GetTopScope());
    }
}
