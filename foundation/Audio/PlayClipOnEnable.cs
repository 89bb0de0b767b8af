using System.Collections;
using Nightlore.Engine;

namespace Brindle;

public sealed class PlayClipOnEnable : Component
{
    [Authored] private AudioClip? clip;

    /// <summary>Stays silent when a press brought the object, and was heard.</summary>
    [Authored] private bool unlessPressed;
    [Inject] private IAudioManager? audioManager;

    protected override void OnEnabled()
    {
        if (unlessPressed)
            StartRoutine(PlayUnlessPressed());
        else
            ScreenSound.Play(audioManager, SceneObject, clip);
    }

    /// <summary>A button may open things before it is heard itself.</summary>
    private IEnumerator PlayUnlessPressed()
    {
        yield return null;
        if (!Host.Part<PressSounds>().HasJustSounded)
            ScreenSound.Play(audioManager, SceneObject, clip);
    }
}

public sealed class PlayClipOnStart : Component
{
    [Authored] private AudioClip? clip;
    [Inject] private IAudioManager? audioManager;

    protected override void OnStarted() => ScreenSound.Play(audioManager, SceneObject, clip);
}
