using Nightlore.Engine;

namespace Brindle;

/// <summary>Plays the theme's sound for a pressed button, unless the same press already made another.</summary>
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

    /// <summary>The audio manager for copies that get no injection, such as the items of a menu.</summary>
    public IAudioManager? Manager { get; set; }

    public bool HasJustSounded => host.Time.UnscaledSeconds - last < Deed;

    /// <summary>Returns false when a press already made a sound in this frame, so that one press makes only one sound.</summary>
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
        usual ??= (AudioClip)host.Part<TemplateValueParser>().Read(typeof(AudioClip), address)!;
        ScreenSound.Play(Manager, button.SceneObject, usual);
    }
}
