using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays an effect on the channel of the screen that an object belongs to.</summary>
internal static class ScreenSound
{
    /// <summary>The scope is looked up for every sound: that of a new screen comes later than its buttons.</summary>
    public static void Play(IAudioManager? manager, SceneObject item, AudioClip? clip)
    {
        manager ??= item.Host.Part<PressSounds>().Manager;
        if (manager is not null && clip is not null)
            manager.PlayAudioUnit(clip, AudioChannelType.SFX, new(), manager.GetScope(item) ?? manager.GetTopScope());
    }
}

/// <summary>Lets buttons be heard, unless the press has made another sound: one deed makes one.</summary>
internal sealed class PressSounds
{
    private const double Deed = 0.5;

    private readonly Host host;
    private AudioClip? usual;
    private double last = -Deed;

    public PressSounds(Host host)
    {
        this.host = host;
        host.Part<EventSystem>().Pressed += PlayUsual;
    }

    /// <summary>For sounds on copies that nobody injects anything into, such as the items of a menu.</summary>
    public IAudioManager? Manager { get; set; }

    public bool HasJustSounded => host.Time.UnscaledSeconds - last < Deed;

    /// <summary>False for what else the same press brings about, such as ticks that follow another one.</summary>
    public bool TryBegin()
    {
        if (last == host.Time.UnscaledSeconds)
            return false;
        last = host.Time.UnscaledSeconds;
        return true;
    }

    private void PlayUsual(Button button)
    {
        if (Manager is null || host.Part<Theme>().Sound("press") is not { } address || !TryBegin())
            return;
        usual ??= (AudioClip)host.Part<TemplateValues>().Read(typeof(AudioClip), address)!;
        ScreenSound.Play(Manager, button.SceneObject, usual);
    }
}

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
