using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LoadingScreenViewModel(IAudioManager audioManager) : VisualViewModelBase
{
    public void PlayLoadingScrenVoice(AudioClip clip) =>
        audioManager.PlayAudioClip(clip, AudioChannelType.Voice, new() { stopExistingAudio = true }, audioManager.GetTopScope());
}
