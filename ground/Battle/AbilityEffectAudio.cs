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

    /// <param name="tone">How this use of the ability differs from others.</param>
    public void Play(IAudioManager audio, SoundTone tone, float battleSpeed)
    {
        var settings = new AudioUnitSettings { overrideVolume = volume * tone.Level, overridePitch = tone.Pitch };
        var channel = isVoice ? AudioChannelType.Voice : AudioChannelType.SFX;
        if (clip is not null)
            audio.PlayAudioClip(clip, channel, settings, audio.GetTopScope());
        settings.delay = secondAfter / battleSpeed;
        if (second is not null)
            audio.PlayAudioClip(second, channel, settings, audio.GetTopScope());
    }
}

/// <summary>No blow sounds quite like the one before. All whom one blow meets hear the same.</summary>
public readonly record struct SoundTone(float Pitch, float Level)
{
    private const float PitchRange = 0.05f;
    private const float LevelRange = 0.12f;

    public static SoundTone Draw(Random random) => new(1 + (random.NextSingle() * 2 - 1) * PitchRange, 1 - random.NextSingle() * LevelRange);
}
