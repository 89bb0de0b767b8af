using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sounds that go through the game's own channels.</summary>
public abstract class AudioUnitTrackBase<TClip> : TimelineTrack<TClip> where TClip : AudioUnitClipBase
{
    public abstract AudioChannelType AudioChannelType { get; }

    protected override void OnBuilt(TimelineDirector director)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].InternalChannel = AudioChannelType;
    }
}

public sealed class BGMTrack : AudioUnitTrackBase<BGMClip>
{
    public override AudioChannelType AudioChannelType => AudioChannelType.BGM;
}

public sealed class SFXTrack : AudioUnitTrackBase<SFXClip>
{
    public override AudioChannelType AudioChannelType => AudioChannelType.SFX;
}

public sealed class VoiceTrack : AudioUnitTrackBase<VoiceClip>
{
    public override AudioChannelType AudioChannelType => AudioChannelType.Voice;
}

/// <summary>Its clips may have an intro and an outro: <see cref="PrePostLoopedAudioUnitClip"/>.</summary>
public sealed class AmbientTrack : AudioUnitTrackBase<AudioUnitClip>
{
    public override AudioChannelType AudioChannelType => AudioChannelType.Ambient;
}
