using Nightlore.Engine;

namespace Brindle;

/// <summary>The times since which a scope is covered or paused, and the objects that pause it.</summary>
public sealed class ScopeActivationTimings
{
    private readonly List<SceneObject?> pausedOwners = [];

    public bool Active { get; private set; } = true;
    public float InactiveTime { get; private set; } = -1;
    public float PauseTime { get; private set; } = -1;
    public bool Paused => pausedOwners.Count > 0;
    public bool NoAudio => !Active || Paused;

    private static float Now => (float)Host.Current.Time.Seconds;

    public void SetActive(bool active, float now)
    {
        Active = active;
        InactiveTime = active ? -1 : now;
    }

    /// <summary>False when nothing changed.</summary>
    public bool ActivateInStack(bool activated)
    {
        if (Active == activated)
            return false;
        SetActive(activated, Now);
        return true;
    }

    public bool Pause(SceneObject? owner)
    {
        if (pausedOwners.Contains(owner))
            return false;
        pausedOwners.Add(owner);
        PauseTime = PauseTime < 0 ? Now : Math.Min(PauseTime, Now);
        return true;
    }

    public bool Resume(SceneObject? owner)
    {
        if (!pausedOwners.Remove(owner))
            return false;
        ForgetPauseWhenOver();
        return true;
    }

    /// <summary>Removes destroyed objects from those that pause the scope.</summary>
    public void ValidatePauseOwners()
    {
        if (pausedOwners.RemoveAll(static x => x is { IsDestroyed: true }) > 0)
            ForgetPauseWhenOver();
    }

    public (bool Suppressed, float Since) GetSuppressionState() => (Active, Paused) switch
    {
        (true, false) => (false, 0),
        (false, false) => (true, InactiveTime),
        (true, true) => (true, PauseTime),
        (false, true) => (true, Math.Min(InactiveTime, PauseTime)),
    };

    private void ForgetPauseWhenOver()
    {
        if (!Paused)
            PauseTime = -1;
    }
}
