/*
 * Passes two states of a screen, covered and paused, on to the audio channels it owns. The timings
 * object decides whether a call changes anything; only then are the channels told. Subclasses fill
 * the dictionary of channels in their constructors.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>The base of classes with audio channels. Silences the channels while another screen covers theirs or a caller pauses them.</summary>
public abstract class AudioChannelOwner : IAudioScopeActivation
{
    private readonly ScopeActivationTimings activation = new();
    protected Dictionary<AudioChannelType, AudioChannel> audioChannels = [];

    public bool Active => activation.Active;
    public float InactiveTime => activation.InactiveTime;
    public bool Paused => activation.Paused;
    public float PauseTime => activation.PauseTime;

    public void ActivateInStack(bool activated)
    {
        if (!activation.ActivateInStack(activated))
            return;
        // The flag is inverted here: channels are told whether they are inactive, not whether they
        // are active.
        foreach (var channel in audioChannels.Values)
            channel.OnScopeActivationChanged(!activated);
    }

    public void Pause(SceneObject? owner = null)
    {
        if (activation.Pause(owner))
            TellPaused();
    }

    public void Resume(SceneObject? owner = null)
    {
        if (activation.Resume(owner))
            TellPaused();
    }

    public (bool Suppressed, float Since) GetSuppressionState() => activation.GetSuppressionState();

    private void TellPaused()
    {
        // Owners are validated before Paused is read, so the channels get the resulting state, not
        // merely the last request.
        activation.ValidatePauseOwners();
        foreach (var channel in audioChannels.Values)
            channel.OnScopePauseChanged(Paused);
    }
}
