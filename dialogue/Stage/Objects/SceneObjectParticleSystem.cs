/*
 * Plays, stops and tunes an effect made of several particle systems. Playing and stopping are
 * asked of the listed roots alone, while emission, speed and looping are set on each system that
 * GetParticleSystems finds at or below them. Both sequences are worked out anew at each call, so
 * systems added later are included.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets scripts play and tune an effect of several particle systems.</summary>
public sealed class SceneObjectParticleSystem : Component
{
    [Authored] private List<ParticleSystem?> particleSystems = [];

    [Wired]
    public void Play()
    {
        foreach (var root in Roots)
        {
            // Rewound first, so that an effect which is still running starts over.
            root.Time = 0;
            root.Play();
        }
    }

    /// <summary>What flies finishes its way.</summary>
    [Wired]
    public void StopEmitting()
    {
        foreach (var root in Roots)
            root.Stop();
    }

    [Wired]
    public void StopEmittingAndClear()
    {
        foreach (var root in Roots)
            root.Stop(clear: true);
    }

    /// <summary>
    /// Switches emission on and nothing more: it neither rewinds nor calls Play.
    /// </summary>
    [Wired]
    public void StartEmitting()
    {
        foreach (var system in GetParticleSystems())
            system.EmissionEnabled = true;
    }

    [Wired]
    public void SetSpeed(float speed)
    {
        foreach (var system in GetParticleSystems())
            system.SimulationSpeed = speed;
    }

    [Wired]
    public void SetLooping(bool looping)
    {
        foreach (var system in GetParticleSystems())
            system.Loop = looping;
    }

    /// <summary>Each root and all below it.</summary>
    public IEnumerable<ParticleSystem> GetParticleSystems() => Roots.SelectMany(static x => x.GetComponentsInChildren<ParticleSystem>());

    /// <summary>
    /// Empty places in the list are dropped here, so the methods above needn't check.
    /// </summary>
    private IEnumerable<ParticleSystem> Roots => particleSystems.Where(static x => x != null)!;
}
