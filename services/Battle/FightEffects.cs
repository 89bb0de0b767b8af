using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays an ability's effect with its sounds.</summary>
public static class FightEffects
{
    /// <summary>Lets an effect run its course and vanish.</summary>
    /// <param name="audio">None for an effect without a sound.</param>
    /// <param name="user">Where in the world the effect comes from.</param>
    public static void Play(SceneObject effect, float battleSpeed, bool flip, IAudioManager? audio, Vector3? user = null)
    {
        if (flip)
            effect.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, -MathF.PI);
        var particles = effect.GetComponent<ParticleSystem>();
        if (particles is not null)
            particles.StopAction = ParticleStopAction.Destroy;
        foreach (var system in effect.GetComponentsInChildren<ParticleSystem>())
            system.SimulationSpeed = battleSpeed;
        foreach (var animator in effect.GetComponentsInChildren<Animator>())
            animator.Speed = battleSpeed;
        foreach (var flight in effect.GetComponentsInChildren<EffectFlight>())
            flight.Begin(user, battleSpeed);
        if (effect.GetComponent<AbilityEffectAudio>() is not { } sound)
            return;
        if (audio is not null)
            sound.Play(audio, battleSpeed);
        if (particles is null)
            effect.Destroy();
    }
}
