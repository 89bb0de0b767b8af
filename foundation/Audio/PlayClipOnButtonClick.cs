using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a button be heard. A held button's repeats are wired to <see cref="PlayHoldSE"/>.</summary>
public sealed class PlayClipOnButtonClick : Component
{
    [Authored] private Button? button;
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
        if (autoAddListenerOnStart && button != null)
            button!.OnClick.AddListener(PlayClickSE);
    }

    protected override void OnDestroyed()
    {
        if (button != null)
            button!.OnClick.RemoveListener(PlayClickSE);
    }
}
