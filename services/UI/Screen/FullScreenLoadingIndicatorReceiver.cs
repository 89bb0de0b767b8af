/*
 * Shows and hides two covers, one for the network and one for IAP, as messages ask for it.
 * OnCreated hides both and then subscribes; Receive passes each cover that a message names to
 * Show, which fades it and switches its input. Both share one sound, which plays while at least
 * one of them is showing.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Covers the whole window while the network is slow, or while a feature loads, with a sound.</summary>
public sealed class FullScreenLoadingIndicatorReceiver : Component, IRecipient<FullScreenLoadingIndicatorMessage>
{
    private const float FadeSeconds = 0.5f;

    [Authored] private CanvasGroup networkIndicator = null!;
    [Authored] private CanvasGroup? iapIndicator;
    [Authored] private AudioClip? clip;

    private IMessenger messenger = null!;
    private IAudioManager audioManager = null!;
    private AudioUnit? audioUnit;
    private bool showingNetwork;
    private bool showingIAP;

    [Inject]
    public void Construct(IMessenger hub, IAudioManager audio) => (messenger, audioManager) = (hub, audio);

    public void Receive(FullScreenLoadingIndicatorMessage message)
    {
        // One message may address both covers; a cover it doesn't name keeps its state.
        if (message.Network)
            Show(networkIndicator, message.Show, ref showingNetwork);
        if (message.IAP && iapIndicator != null)
            Show(iapIndicator, message.Show, ref showingIAP);
    }

    protected override void OnCreated()
    {
        // Sets the hidden state without a fade, before subscribing, so that it matches the flags,
        // which start as false.
        Hide(networkIndicator);
        if (iapIndicator != null)
            Hide(iapIndicator);
        messenger.RegisterAll(this);
    }

    protected override void OnDestroyed()
    {
        messenger.UnregisterAll(this);
        StopSound();
    }

    private void Show(CanvasGroup cover, bool show, ref bool isShown)
    {
        // Repeated messages change nothing; otherwise each would restart the fade and the sound.
        // Requests aren't counted: two to show are ended by one to hide.
        if (show == isShown)
            return;
        isShown = show;
        // Ends a fade that is still running, so that two don't move the same alpha in opposite
        // directions.
        Tween.CancelAll(cover.SceneObject);
        // The cover must be active to be seen fading in. When hiding, it stays active until the
        // fade is over.
        cover.SceneObject.SetActive(true);
        var fade = Tween.Alpha(cover, show ? 1 : 0, FadeSeconds).Ease(Maths.Easing.OutCubic);
        // As long as it is there, the sides of the window are painted in every frame.
        if (!show)
            fade.Then(() => cover.SceneObject.SetActive(false));
        (cover.BlocksRaycasts, cover.Interactable) = (show, show);
        // The flags are up to date by now, so they decide on the sound for both covers. If one
        // closes while the other still shows, the clip starts anew.
        StopSound();
        if ((showingNetwork || showingIAP) && clip is not null)
            audioUnit = audioManager.PlayAudioUnit(clip, AudioChannelType.SFX, new());
    }

    private static void Hide(CanvasGroup cover)
    {
        (cover.Alpha, cover.BlocksRaycasts, cover.Interactable) = (0, false, false);
        cover.SceneObject.SetActive(false);
    }

    private void StopSound()
    {
        // Without a sound this does nothing, so callers needn't check first.
        audioUnit?.Stop();
        audioUnit = null;
    }
}
