using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays a sound for a button's clicks, and for the repeats while it is held.</summary>
public sealed class PlayClipOnButtonClick : Component
{
    /// <summary>The button on the same object unless another is set.</summary>
    [Authored] private Button? button;
    [Authored] private ButtonHoldEvent? holdButton;
    [Authored] private AudioClip? clip;
    [Authored] private AudioClip? holdOverrideClip;
    [Authored] private bool autoAddListenerOnStart = true;
    [Inject] private IAudioManager? audioManager;

    [Wired]
    public void PlayClickSE() => Play(clip);

    [Wired]
    public void PlayHoldSE() => Play(holdOverrideClip ?? clip);

    protected override void OnStarted()
    {
        if (!autoAddListenerOnStart)
            return;
        if (button == null)
            button = GetComponent<Button>();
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

    private void Play(AudioClip? sound)
    {
        if (Host.Part<PressSounds>().TryBegin())
            ScreenSound.Play(audioManager, SceneObject, sound);
    }
}
