using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets animations and wired events control the particles on its object.</summary>
[Requires(typeof(ParticleSystem))]
public sealed class UIParticleAnimationEvent : Component
{
    private ParticleSystem particle = null!;

    [Wired]
    public void Play() => particle.Play();

    [Wired]
    public void Stop() => particle.Stop();

    [Wired]
    public void Clear() => particle.Clear();

    [Wired]
    public void Pause() => particle.Pause();

    protected override void OnCreated() => particle = GetComponent<ParticleSystem>()!;
}
