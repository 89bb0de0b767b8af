using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Base of the popup that presents one character who has accepted an invitation.</summary>
/// <remarks>User objects: the character or its name, and whether the player didn't have it before.</remarks>
public abstract class GenericSummonCharacterPreview<T> : UICanvasComponentView<T> where T : SummonCharacterPreviewViewModel
{
    [Authored] private bool playVoice;
    [Inject] private IAudioManager audioManager = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void PlayVoice() => PlayVoiceAsync().Forget();

    /// <summary>Skips the remaining guests, including this one, even if it is one of the rarest.</summary>
    [Wired]
    public void SkipOthers()
    {
        Messenger!.Send(new SkipNonSSRMessage());
        ViewModel.PopupFactory.CloseThisPopup(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<string>(userObjects, 0, out var name))
            ViewModel.SetName(name);
        else
            ViewModel.Details = GetUserObjectOrDefault<MonsterInstanceDetails>(userObjects, 0);
        ViewModel.IsNew = GetUserObjectOrDefault<bool>(userObjects, 1);
        ViewModel.HasOthers = SummonPreview.HasOthers(ViewModel.PopupFactory);
        if (playVoice)
            PlayVoice();
    }

    private async Task PlayVoiceAsync()
    {
        if (await ViewModel.LoadAssetAssetAsync<AudioClip>(ViewModel.VoiceAddress) is { } clip && !IsExited)
            audioManager.PlayAudioClip(clip, AudioChannelType.Voice, new(), audioManager.GetScope(SceneObject) ?? audioManager.GetTopScope());
    }
}
