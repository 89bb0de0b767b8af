using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays an effect on the channel of the screen that an object belongs to.</summary>
internal static class ScreenSound
{
    /// <summary>Looks up the scope for every sound, because a new screen gets its scope later than its buttons.</summary>
    public static void Play(IAudioManager? manager, SceneObject item, AudioClip? clip)
    {
        manager ??= item.Host.Part<PressSounds>().Manager;
        if (manager is not null && clip is not null)
            manager.PlayAudioUnit(clip, AudioChannelType.SFX, new(), manager.GetScope(item) ?? manager.GetTopScope());
    }
}
