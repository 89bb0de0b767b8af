using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays an effect on the channel of the screen that an object belongs to.</summary>
internal static class ScreenSound
{
    /// <summary>The scope is looked up for every sound: that of a new screen comes later than its buttons.</summary>
    public static void Play(IAudioManager? manager, SceneObject item, AudioClip? clip)
    {
        if (manager is not null && clip is not null)
            manager.PlayAudioClip(clip, AudioChannelType.SFX, default, manager.GetScope(item) ?? manager.GetTopScope());
    }
}

public sealed class PlayClipOnEnable : Component
{
    [Authored] private AudioClip? clip;
    [Inject] private IAudioManager? audioManager;

    protected override void OnEnabled() => ScreenSound.Play(audioManager, SceneObject, clip);
}

public sealed class PlayClipOnStart : Component
{
    [Authored] private AudioClip? clip;
    [Inject] private IAudioManager? audioManager;

    protected override void OnStarted() => ScreenSound.Play(audioManager, SceneObject, clip);
}
