using System.Collections;
using Nightlore.Engine;

namespace Brindle;

public sealed class PlayClipOnEnable : Component
{
    [Authored] private AudioClip? clip;

    /// <summary>Plays nothing when the object appears because of a button press that already made a sound.</summary>
    [Authored] private bool unlessPressed;
    [Inject] private IAudioManager? audioManager;

    protected override void OnEnabled()
    {
        if (unlessPressed)
            StartRoutine(PlayUnlessPressed());
        else
            ScreenSound.Play(audioManager, SceneObject, clip);
    }

    /// <summary>Waits a frame, because a button may open things before its own sound plays.</summary>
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
