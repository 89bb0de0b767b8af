using Nightlore.Engine;

namespace Brindle;

/// <summary>How one particle system takes part in a one-shot.</summary>
public sealed class OneShotDescription
{
    [Authored] public ParticleSystem? ParticleSystem;
    [Authored] public bool HideOriginalOnAwake;

    /// <summary>If true, every play makes a copy of its own, so that quick plays overlap.</summary>
    [Authored] public bool Instantiate;
    [Authored] public bool ResetTime;
    [Authored] public bool UseOriginalForOneShot;
    [Authored] public bool IncludeParticleChildren;
    [Authored] public bool StopExistingParticles;
    [Authored] public bool ClearExistingParticles;

    public List<ParticleSystem> Instances { get; } = [];
}
