using Nightlore.Engine;

namespace Nightlore;

/// <summary>Counts the seconds of a call or a lesson.</summary>
public sealed class Countup : TimerText
{
    /// <summary>The next second counts at once.</summary>
    private const float AtOnce = -1;

    [Authored] private bool playOnAwake = true;
    private TimeSpan timer;
    private float elapsed = AtOnce;

    public void StartCount() => (elapsed, timer, Enabled) = (AtOnce, TimeSpan.Zero, true);

    public void StopCount() => (Enabled, elapsed) = (false, AtOnce);

    public void UpdateCounter() => Show(timer);

    protected override void OnCreated()
    {
        base.OnCreated();
        UpdateCounter();
        Enabled = playOnAwake;
    }

    protected override void OnLateUpdate()
    {
        if (elapsed is >= 0 and < 1)
        {
            elapsed += Host.Time.Delta;
            return;
        }
        timer += TimeSpan.FromSeconds(1);
        elapsed = 0;
        UpdateCounter();
    }
}
