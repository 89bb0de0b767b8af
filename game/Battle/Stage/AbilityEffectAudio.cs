using Nightlore.Engine;

namespace Nightlore;

/// <summary>The sound of an ability's effect.</summary>
public sealed class AbilityEffectAudio : Component
{
    [Authored] private AudioClip? clip;
    [Authored] private bool isVoice;

    public AudioClip? Clip => clip;
    public bool IsVoice => isVoice;
}
