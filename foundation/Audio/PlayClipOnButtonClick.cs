using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a button be heard: its clicks, and the repeats while it is held.</summary>
public sealed class PlayClipOnButtonClick : Component
{
    [Authored] private Button? button;
    [Authored] private ButtonHoldEvent? holdButton;
    [Authored] private AudioClip? clip;
    [Authored] private AudioClip? holdOverrideClip;
    [Authored] private bool autoAddListenerOnStart = true;
    [Inject] private IAudioManager? audioManager;

    [Wired]
    public void PlayClickSE() => ScreenSound.Play(audioManager, SceneObject, clip);

    [Wired]
    public void PlayHoldSE() => ScreenSound.Play(audioManager, SceneObject, holdOverrideClip ?? clip);

    protected override void OnStarted()
    {
        if (!autoAddListenerOnStart)
            return;
        if (button != null)
            button!.OnClick.AddListener(PlayClickSE);
        if (holdButton != null)
            holdButton!.OnHoldInterval.AddListener(PlayHoldSE);
    }

    protected override void OnDestroyed()
    {
        if (button != null)
            button!.OnClick.RemoveListener(PlayClickSE);
        if (holdButton != null)
            holdButton!.OnHoldInterval.RemoveListener(PlayHoldSE);
    }
}
